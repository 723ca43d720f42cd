import { Text } from 'react-native';
import { page } from 'vitest/browser';
import type { Reaction } from '../../../clients/chat';
import { makeMessage } from '../../../clients/chat/testing';
import type { ChannelProps } from '../../channel/screen/Channel';
import { renderMessage } from '../../testing';

/**
 * Six types exceed both the four pills of the top list and the five of a bottom row, so each limit
 * shows. The counts add up to 9.
 */
const SIX = { like: 1, haha: 2, love: 3, wow: 1, sad: 1, 'U+1F600': 1 };

/**
 * When no type is passed, the default makes the text read "Sheet on all".
 */
const MessageUserReactions = ({ selectedReaction = 'all' }) => <Text>Sheet on {selectedReaction}</Text>;

/** The user is among those who laughed. */
function show(counts: Record<string, number>, props?: ChannelProps) {
  // Start times rise by 1e9 per entry, in the order the counts are written, which is also the
  // order the tests expect of the pills.
  const groups = Object.entries(counts).map(([type, count], at) => [
    type,
    { count, first_reaction_at: (at + 1) * 1e9, last_reaction_at: 1e10 },
  ]);
  const own_reactions = [{ type: 'haha', user_id: 'anna' } as Reaction];
  const message = makeMessage({ own_reactions, reaction_groups: Object.fromEntries(groups) });
  return renderMessage({ message }, { components: { MessageUserReactions }, props });
}

/**
 * The pattern fits both positions, so one locator serves all tests.
 */
const list = page.getByLabelText(/^Reaction List (Top|Bottom)$/);
const pills = page.getByTestId('reaction-list-item');

// The sums 98 and 99 lie on either side of the limit for the plus. The single like shows no
// number, and an unsupported type alone leaves no list, so its text is undefined.
test.each([
  [{ like: 1 }, '👍'],
  [{ like: 97, love: 1 }, '👍❤️98'],
  [{ like: 99 }, '👍+99'],
  [SIX, '👍😂You reacted❤️😮9'],
  [{ unheardOf: 2 }, undefined],
])('%j in one pill reads %s', async (counts, text) => {
  await show(counts);
  expect(list.query()?.textContent).toBe(text);
});

test.each(['top', 'bottom'] as const)(
  'the pill at the %s opens the sheet on all reactions',
  async (reactionListPosition) => {
    await show(SIX, { reactionListPosition });
    const pill = page.getByRole('button').filter({ has: page.getByTestId('reaction-list-item-like') });
    await pill.click();
    await expect.element(page.getByText('Sheet on all')).toBeInTheDocument();
  },
);

test('a press close beside the pill counts, and one on the words below it means them', async () => {
  await show({ like: 2 });
  // The icon inside identifies the pill, as the message may hold other buttons.
  const pill = page
    .getByRole('button')
    .filter({ has: page.getByTestId('reaction-list-item-like') })
    .element();
  const { bottom, left, top } = pill.getBoundingClientRect();
  const isPill = (x: number, y: number) => pill.contains(document.elementFromPoint(x, y));
  // The pill reaches 8 to the side and 4 down. Six to its left is therefore still a hit, while six
  // below it is not.
  expect([isPill(left - 6, top + 4), isPill(left + 4, bottom + 6)]).toEqual([true, false]);
});

// The fifth pill reads "+2" for `sad` and the last type, the two beyond the first four.
test('above the bubble four types have a pill each, and a fifth pill counts the other types', async () => {
  await show(SIX, { reactionListType: 'segmented' });
  expect(pills.elements().map((pill) => pill.textContent)).toEqual(['👍1', '😂2You reacted', '❤️3', '😮1']);
  expect(page.getByLabelText('Reaction List Item').element().textContent).toBe('+2');
});

test('under the bubble every type has a pill, five to a row, which opens the sheet on its type', async () => {
  await show(SIX, { reactionListPosition: 'bottom', reactionListType: 'segmented' });
  const tops = pills.elements().map((pill) => pill.getBoundingClientRect().top);
  // Equal tops mean the same row: five pills share the first, and the sixth stands on the next.
  expect(tops.map((top) => top === tops[0])).toEqual([true, true, true, true, true, false]);

  // Counting from zero, the third pill is `love`.
  await pills.nth(2).click();
  await expect.element(page.getByText('Sheet on love')).toBeInTheDocument();
});
