/*
 * Checks the summaries that the reactions of a message are turned into, with one set of groups
 * that covers order, ownership, names and left-out types.
 */
import { asTimestampNS, type Message, msToNs } from '../../clients/chat';
import { people } from '../../clients/chat/testing';
import { openChannel, renderHook } from '../testing';
import { useProcessReactions } from './useProcessReactions';

const at = (ms: number) => asTimestampNS(msToNs(ms));
const group = (count: number, ms: number) => ({ count, first_reaction_at: at(ms), last_reaction_at: at(ms) });
const reaction = (type: string, user: { id: string; name?: string }) => ({
  created_at: at(1),
  message_id: 'm',
  type,
  updated_at: at(1),
  user,
  user_id: user.id,
});

test('reactions are summed up by type, oldest type first, without empty and unknown ones', async () => {
  const { client, options } = await openChannel();
  // "haha" has a count of 0 and "unheardOf" is not offered, so both drop out. "love" began at 20
  // and "like" at 30, which puts "love" first. No own_reactions are given, so "love" is own
  // through the user's entry among the latest.
  const reactions: Partial<Message> = {
    latest_reactions: [
      reaction('like', people.ben),
      reaction('like', { id: 'nameless' }),
      reaction('love', { id: client.userId! }),
    ],
    reaction_groups: { haha: group(0, 1), like: group(5, 30), love: group(1, 20), unheardOf: group(2, 10) },
  };
  const { result } = renderHook(() => useProcessReactions(reactions), options);
  // Two of the five likes have a listed user, which leaves 3 unlisted, and the total is 1 + 5 = 6.
  expect(result.current).toMatchObject({
    existingReactions: [
      { count: 1, own: true, type: 'love', unlistedReactedUserCount: 0 },
      {
        latestReactedUserNames: [people.ben.name, 'nameless'],
        own: false,
        type: 'like',
        unlistedReactedUserCount: 3,
      },
    ],
    hasReactions: true,
    totalReactionCount: 6,
  });
});
