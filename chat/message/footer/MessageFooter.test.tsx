/*
 * Checks the text of the line under a bubble for messages of different authors, places in a run,
 * states and channels, and the corners of a deleted bubble. The cases render a whole message, so
 * the controller's defaults and the message context take part. Most compare the footer's complete
 * text, which also proves what is left out.
 */
import { page } from 'vitest/browser';
import type { Message } from '../../../clients/chat';
import { directCid, makeMessage, people } from '../../../clients/chat/testing';
import { travelTo } from '../../../testing/travel';
import { renderMessage } from '../../testing';
import type { MessageProps } from '../Message';

/**
 * Five past nine on 1 March in the local zone of the test run, so the expected time holds wherever
 * it runs. The factor turns milliseconds into nanoseconds.
 */
const created_at = new Date(2026, 2, 1, 9, 5).getTime() * 1e6;
/**
 * `playedBy(2)` lists the users u0 and u1, each once.
 */
const playedBy = (count: number) => ({
  mark_groups: {
    played: { latest_by: Array.from({ length: count }, (_, id) => ({ created_at, user_id: `u${id}` })) },
  },
});
/**
 * A middle place makes the controller set `lastGroupMessage` to false, which cuts the footer down
 * to the played mark.
 */
const inRun: Partial<MessageProps> = { groupStyles: ['middle'] };
/**
 * Gives undefined when no footer is drawn, which is how the table expects an absent line.
 */
const footerText = () => page.getByTestId('message-status-time').query()?.textContent;

// Each row holds a name, a patch for the message, the props with an optional channel, and the
// whole text expected. The counts 99 and 100 stand on either side of the limit at which the number
// is cut.
test.each<[string, Partial<Message>, Partial<MessageProps> & { cid?: string }, string | undefined]>([
  ["another's message in a group", {}, {}, `${people.ben.name}9:05 AM`],
  ['in a direct chat', {}, { cid: directCid('ben') }, '9:05 AM'],
  ['an own message', { user: people.anna }, {}, 'Read9:05 AM'],
  ['edited', { message_text_updated_at: created_at }, { cid: directCid('ben') }, '9:05 AMEdited'],
  ['inside a run', {}, inRun, undefined],
  ['failed inside a run', { status: 'failed', user: people.anna }, inRun, '9:05 AM'],
  ['played inside a run', playedBy(99), inRun, 'Played by 99'],
  ['played by very many', playedBy(100), inRun, 'Played by 99+'],
  ['played in a direct chat', playedBy(1), { cid: directCid('ben') }, 'Played·9:05 AM'],
  ['deleted', { ...playedBy(1), type: 'deleted' }, {}, `${people.ben.name}9:05 AM`],
])('the footer of %s', async (_, patch, { cid, ...props }, expected) => {
  await renderMessage({ message: makeMessage({ created_at, ...patch }), ...props }, { cid });
  expect(footerText()).toBe(expected);
});

// 18:01 UTC on 28 December is 7:01 the next morning in Auckland, 13 hours ahead, and 10:01 in Los
// Angeles, 8 hours behind.
test('the time is that of the zone into which the device has come', async () => {
  await travelTo('Pacific/Auckland');
  await renderMessage({ message: makeMessage({ created_at: Date.UTC(2026, 11, 28, 18, 1) * 1e6 }) });
  expect(footerText()).toContain('7:01 AM');
  await travelTo('America/Los_Angeles');
  // Nothing is rendered again by hand here: the mounted footer has to take up the new zone itself,
  // hence the polling.
  await expect.poll(footerText).toContain('10:01 AM');
});

// The same patch earns the label in the table above, so only the AI check can take it away.
test('an answer that an AI wrote is not called edited', async () => {
  const message = makeMessage({ message_text_updated_at: created_at });
  await renderMessage({ message }, { chat: { isMessageAIGenerated: () => true } });
  expect(footerText()).not.toContain('Edited');
});

// Two people have played the message, but with `mark_types` emptied they count as none, and inside
// a run that leaves no line at all.
test('no played mark shows where the service has none', async () => {
  const { client, redraw } = await renderMessage({ message: makeMessage(), ...inRun });
  client.settings.partialNext({ mark_types: [] });
  redraw({ message: makeMessage(playedBy(2)) });
  expect(footerText()).toBeUndefined();
});

// Computed corners run clockwise from the top left. Four values ending in 0px square the bottom
// left, for another's message; in the three-value form the last is the bottom right, for an own
// one.
test.each([
  ['single', people.ben, '20px 20px 20px 0px'],
  ['bottom', people.anna, '20px 20px 0px'],
  ['top', people.ben, '20px'],
] as const)(
  'a deleted message that stands %s has a tail only at the end of its run',
  async (place, user, corners) => {
    await renderMessage({ groupStyles: [place], message: makeMessage({ type: 'deleted', user }) });
    const bubble = page.getByText('Message deleted').element().parentElement as Element;
    expect(getComputedStyle(bubble).borderRadius).toBe(corners);
  },
);
