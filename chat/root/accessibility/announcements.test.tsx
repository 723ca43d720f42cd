/*
 * Follows connection changes and arriving messages from a connected test client to the words that
 * are spoken. Two tests read those words from the page's live region; the one on bursts stops the
 * clock and spies on `speak` instead. The tables at the end cover which messages count as incoming
 * and when a label is given.
 */
import { page } from 'vitest/browser';
import type { Message } from '../../../clients/chat';
import { FAMILY_CID, ME, makeMessage, people } from '../../../clients/chat/testing';
import { screenReader } from '../../../platform';
import { connectClient, render, renderHook, setOnline } from '../../testing';
import { isIncomingMessage } from './incomingMessages';
import { NotificationAnnouncer } from './NotificationAnnouncer';
import { useA11yLabel } from './useA11yLabel';
import { useIncomingMessageAnnouncements } from './useIncomingMessageAnnouncements';

/** What a screen reader would say from now on: each text that is added to the live region. */
function listenToLiveRegion() {
  // What stands in the region already is not counted. It is emptied after the test, so that no
  // text is left for the next one.
  const region = page.getByTestId('live-region').element();
  expect(region).toHaveAttribute('aria-live', 'polite');
  const heard: (string | null)[] = [];
  const observer = new MutationObserver((changes) => {
    for (const { addedNodes } of changes) heard.push(...[...addedNodes].map((node) => node.textContent));
  });
  observer.observe(region, { childList: true });
  onTestFinished(() => {
    observer.disconnect();
    region.replaceChildren();
  });
  return heard;
}

test('each change of the connection is spoken once, also with two screens mounted', async () => {
  const { client, service } = await connectClient();
  client.wsConnection.configState.partialNext({ offlineNotificationDisplayDelayMs: 0 });
  const heard = listenToLiveRegion();
  // Both speak at the same change, and the announcer they share keeps the last text of a burst, so
  // one is heard.
  render(
    <>
      <NotificationAnnouncer />
      <NotificationAnnouncer />
    </>,
    { client },
  );

  service.cut();
  await expect.poll(() => heard).toEqual(['Reconnecting']);
  service.restore();
  await expect.poll(() => heard).toEqual(['Reconnecting', 'Connected']);
  // The network goes first: the text is chosen when the health changes, and losing the network
  // afterwards would not be spoken.
  setOnline(false);
  service.cut();
  await expect.poll(() => heard).toEqual(['Reconnecting', 'Connected', 'Offline']);
  service.restore();
  setOnline(true);
  await expect.poll(() => heard).toEqual(['Reconnecting', 'Connected', 'Offline', 'Connected']);
});

test('a message that arrives is spoken in the live region', async () => {
  const { client, open, service } = await connectClient();
  const channel = await open();
  const heard = listenToLiveRegion();
  renderHook(() => useIncomingMessageAnnouncements({ channel, ownUserId: ME.id }), { client });

  // The user's own message must leave no trace. The other one is announced by its sender, not by
  // its content.
  service.say(FAMILY_CID, ME.id, 'Who brings the cake?');
  service.say(FAMILY_CID, people.zoe.id, 'Me');
  await expect.poll(() => heard).toEqual(["New message from Zoë O'Neill-Berg"]);
});

test('messages that follow within a second are spoken as one count, each counted once', async () => {
  const { client, open } = await connectClient();
  const channel = await open();
  const speak = vi.spyOn(screenReader, 'speak').mockImplementation(() => {});
  renderHook(() => useIncomingMessageAnnouncements({ channel, ownUserId: ME.id }), { client });
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'] });
  // The name is blank, so the spoken text falls back to the id 'max'.
  const arrive = (id: string) =>
    client.emit({
      cid: FAMILY_CID,
      message: makeMessage({ id, user: { id: 'max', name: ' ' } }),
      type: 'message.new',
    });

  arrive('a');
  vi.advanceTimersByTime(200);
  // 'a' has been counted and the second 'c' is a repeat, which leaves b, c and d. Their count is
  // due 1050 ms after the first arrival, one second plus the 50 ms burst wait, so 200 + 849 = 1049
  // is still too early.
  for (const id of ['a', 'b', 'c', 'c', 'd']) arrive(id);
  vi.advanceTimersByTime(849);
  expect(speak.mock.calls.flat()).toEqual(['New message from max']);
  vi.advanceTimersByTime(1);
  expect(speak.mock.calls.flat()).toEqual(['New message from max', '3 new messages']);
});

// A row holds a change to an otherwise incoming message, the open thread and the verdict. A reply
// counts in its own thread alone, and a plain message counts while no thread is open.
test.each<[Partial<Message>, string | undefined, boolean]>([
  [{}, undefined, true],
  [{ user: undefined }, undefined, false],
  [{ type: 'system' }, undefined, false],
  [{ type: 'deleted' }, undefined, false],
  [{ status: 'sending' }, undefined, false],
  [{ parent_id: 'm1' }, undefined, false],
  [{ parent_id: 'm1' }, 'm1', true],
  [{ parent_id: 'm2' }, 'm1', false],
  [{}, 'm1', false],
])('a message with %j is spoken in the thread %s: %s', (patch, activeThreadId, expected) => {
  expect(isIncomingMessage(makeMessage(patch), { activeThreadId, ownUserId: ME.id })).toBe(expected);
});

test.each([
  [true, 'Picture of Max'],
  [false, undefined],
])('with accessibility on: %s, a label is %s', (enabled, label) => {
  const { result } = renderHook(() => useA11yLabel('avatar.accessibilityLabel', { name: 'Max' }), {
    overlay: { accessibility: { enabled } },
  });
  expect(result.current).toBe(label);
});
