/*
 * Drives the hook against a connected test client. One test moves an own message through its
 * stages and counts the draws; the others try inputs for which the receipts decide nothing.
 */
import { FAMILY_CID, ME, makeMessage, people } from '../../../clients/chat/testing';
import { connectClient, flushSync, renderHook } from '../../testing';
import { useMessageDeliveryStatus } from './useMessageDeliveryStatus';

test('an own message goes from sent to delivered to read, and later receipts redraw nothing', async () => {
  const { client, open, service } = await connectClient();
  const channel = await open();
  const { created_at } = service.say(FAMILY_CID, ME.id, 'Dinner at six');
  const lastMessage = makeMessage({ created_at, user: ME });
  const { result } = renderHook(() => useMessageDeliveryStatus({ channel, lastMessage }), { client });
  expect(result.current.status).toBe('sent');

  service.deliver(FAMILY_CID, people.ben.id);
  // Polling allows for a receipt that reaches the hook some time after the call.
  await expect.poll(() => result.current.status).toBe('delivered');
  service.read(FAMILY_CID, people.rose.id);
  await expect.poll(() => result.current.status).toBe('read');

  // Copies the count before the update, so the last line compares two separate readings.
  const { draws } = result;
  const { snapshotStore } = channel.messageReceiptsTracker;
  // The read receipt moves on by 1e9 nanoseconds, one second. It still covers the message, so the
  // selected status stays "read" and no draw may follow.
  flushSync(() => snapshotStore.partialNext({ lastReadRefByOthers: { timestamp: created_at + 1e9 } }));
  expect(result.draws).toBe(draws);
});

// The infinite time is there because -Infinity lies before any receipt: without the check for a
// finite number the message would pass as read. The last row has no message either, which shows
// that the switch for receipts is looked at first.
test.each([
  ["someone else's message", { lastMessage: makeMessage() }, undefined],
  ['no message', {}, undefined],
  ['a message without a time', { lastMessage: { user: ME } }, undefined],
  ['a message with a broken time', { lastMessage: { created_at: -Infinity, user: ME } }, 'sent'],
  ['a chat without receipts', { isReadEventsEnabled: false }, 'not_sent_by_current_user'],
])('the status of %s', async (_, options, status) => {
  const { client, open, service } = await connectClient();
  service.read(FAMILY_CID, people.rose.id);
  const channel = await open();
  const { result } = renderHook(() => useMessageDeliveryStatus({ channel, ...options }), { client });
  expect(result.current.status).toBe(status);
});
