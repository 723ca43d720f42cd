/*
 * Runs the message operations against a channel with a test service, and checks both what the
 * service was asked and what the channel's list shows afterwards.
 */
import { FAMILY_CID, ME, makeMessage, people } from '../../clients/chat/testing';
import { openChannel, renderHook } from '../testing';
import { type DeleteMessageOptions, useMessageOperations } from './useMessageOperations';

/**
 * Returns once the user's own message has reached the list, since the tests read it from there at
 * once.
 */
async function setUp(props = {}) {
  const { channel, options, service } = await openChannel({ props });
  const { id } = service.say(FAMILY_CID, ME.id, 'Mine');
  const shown = (messageId = id) => channel.messagePaginator.getItem(messageId);
  await expect.poll(shown).toBeDefined();
  return {
    channel,
    id,
    operations: renderHook(useMessageOperations, options).result.current,
    service,
    shown,
  };
}

// No options means a soft deletion, and delete_for_me wins when hard is set as well.
test.each<[DeleteMessageOptions | undefined, string]>([
  [undefined, 'soft'],
  [true, 'hard'],
  [{ hard: true }, 'hard'],
  [{ delete_for_me: true, hard: true }, 'for_me'],
])('deleting with %j asks the service for a %s deletion', async (options, mode) => {
  const { id, operations, service, shown } = await setUp();
  await operations.deleteMessage(shown()!, options);
  expect(service.callsOf('deleteMessage')).toEqual([{ message_id: id, mode }]);
});

test('a failed message can be sent again, or deleted without a word to the service', async () => {
  const { channel, operations, service, shown } = await setUp();
  const mend = service.fail('sendMessage');
  const [kept, dropped] = [makeMessage({ user: people.anna }), makeMessage({ user: people.anna })];
  // The service fails these sends on purpose, and allSettled keeps a rejection from ending the
  // test.
  await Promise.allSettled(
    [kept, dropped].map((localMessage) => channel.messageOperations.send({ localMessage })),
  );
  mend();
  const handleRemoveMessage = vi.fn();
  Object.assign(channel.getClient(), { offlineDb: { handleRemoveMessage } });

  await operations.deleteMessage(shown(dropped.id)!);
  expect(handleRemoveMessage).toHaveBeenCalledWith({ messageId: dropped.id });
  await operations.retrySendMessage(shown(kept.id)!);
  expect(shown(dropped.id)).toBeUndefined();
  expect(shown(kept.id)?.status).toBe('received');
  expect(service.callsOf('deleteMessage')).toEqual([]);
});

// With the rule on, "love" replaces "like". Taking "love" back then leaves "like" in the first row
// and nothing in the second.
test.each([
  [false, ['like', 'love']],
  [true, ['love']],
])('with enforceUniqueReaction %s two reactions leave %j', async (enforceUniqueReaction, types) => {
  const { id, operations, shown } = await setUp({ enforceUniqueReaction });
  await operations.sendReaction('like', id);
  await operations.sendReaction('love', id);
  expect(Object.keys(shown()!.reaction_groups!)).toEqual(types);
  await operations.deleteReaction('love', id);
  expect(Object.keys(shown()!.reaction_groups!)).toEqual(types.slice(0, -1));
});
