/*
 * Checks which stage a message's status shows and how the receipts of others move it. The table
 * covers single messages with the props that override the channel's receipts. The other tests send
 * deliveries and reads through the service and wait for the mounted statuses and hooks to follow.
 */
import { page } from 'vitest/browser';
import type { Message } from '../../../clients/chat';
import { FAMILY_CID, makeMessage, people } from '../../../clients/chat/testing';
import { createDrawCounter, openChannel, render, renderHook, renderInChannel } from '../../testing';
import { MessageStatus, type MessageStatusProps } from './MessageStatus';
import { useMessageDeliveredData, useMessageReadData } from './receipts';

/**
 * Lists the stages in document order by cutting the prefix off the icons' test ids. The pattern
 * would match the footer's `message-status-time` too, so it suits only tests that mount the
 * statuses alone.
 */
const stages = () =>
  page
    .getByTestId(/^message-status-/)
    .elements()
    .map((icon) => icon.getAttribute('data-testid')?.replace('message-status-', ''));

/**
 * Older than the receipts the channel starts with, so a message of this time already counts as
 * read.
 */
const LONG_AGO = 1;

// Each row holds a patch for the message, the props and the stage expected, where undefined means
// no icon. A null prop falls back to the receipts, while `read: false` overrules them and leaves
// the message at delivered. A given `delivered: true` wins even while the message is still being
// sent.
test.each<[Partial<Message>, MessageStatusProps, string | undefined]>([
  [{}, {}, 'sent'],
  [{ status: 'sending' }, {}, 'sending'],
  [{ status: 'sending' }, { delivered: true }, 'delivered'],
  [{ created_at: LONG_AGO, status: 'sending' }, {}, 'sending'],
  [{ created_at: LONG_AGO }, { read: null }, 'read'],
  [{ created_at: LONG_AGO }, { read: false }, 'delivered'],
  [{ created_at: Number.NEGATIVE_INFINITY }, {}, 'sent'],
  [{ created_at: LONG_AGO }, { readEventsEnabled: false }, undefined],
  [{ status: 'sending' }, { readEventsEnabled: false }, 'sending'],
  [{ status: 'failed' }, { read: true }, undefined],
  [{ type: 'error' }, {}, undefined],
  [{ type: 'deleted' }, {}, undefined],
  [{ type: 'ephemeral' }, {}, undefined],
])('%j with %j shows as %s', async (patch, props, stage) => {
  await renderInChannel(<MessageStatus message={makeMessage({ user: people.anna, ...patch })} {...props} />);
  expect(stages()).toEqual(stage ? [stage] : []);
});

// Receipts reach back in time: Ben's read covers only a, and Otto's delivery covers all three.
// When Rose then reads up to b, a is already read and c stays delivered, so b alone may be drawn
// again.
test('a receipt redraws only the statuses that it changes', async () => {
  const { options, service } = await openChannel();
  const sent = ['a', 'b', 'c'].map((id) => service.say(FAMILY_CID, 'anna', { id, text: id }));
  const { Counted, takeDraws } = createDrawCounter();
  const statuses = sent.map(({ created_at, id }) => (
    <Counted id={id} key={id}>
      <MessageStatus message={makeMessage({ created_at, id })} />
    </Counted>
  ));
  render(statuses, options);
  service.deliver(FAMILY_CID, 'otto');
  service.read(FAMILY_CID, 'ben', 'a');
  await expect.poll(stages).toEqual(['read', 'delivered', 'delivered']);
  // Discards the draws counted so far, so that the last expectation sees only those caused by the
  // next receipt.
  takeDraws();

  service.read(FAMILY_CID, 'rose', 'b');

  await expect.poll(stages).toEqual(['read', 'read', 'delivered']);
  expect(takeDraws()).toEqual({ b: 1 });
});

// Rose has only read the message and still stands in both lists, as reading implies delivery.
// Without a message the list is empty.
test('the lists of who has and who has read a message follow the receipts', async () => {
  const { options, service } = await openChannel();
  const message = service.say(FAMILY_CID, 'anna', 'Dinner at six');
  const { result } = renderHook(
    () => [useMessageDeliveredData({ message }), useMessageReadData({ message }), useMessageReadData({})],
    options,
  );

  service.deliver(FAMILY_CID, 'ben');
  service.read(FAMILY_CID, 'rose');

  // Sorted, because the order of the members is no part of what is tested.
  const ids = () => result.current.map((members) => members.map(({ user_id }) => user_id).sort());
  await expect.poll(ids).toEqual([['ben', 'rose'], ['rose'], []]);
});
