/*
 * Checks when a lost connection becomes visible to views. A shared helper connects a client, sets
 * the notification delay, takes over the timeouts and mounts the health hook; the tests then drop
 * the connection, move the clock and read what the hook reports. The last test covers the plain
 * state hooks under a provider without a client.
 */
import { connectClient, flushSync, render, renderHook, setInFront, setOnline } from '../../testing';
import { type ChatContextValue, ChatProvider } from '../contexts/ChatContext';
import {
  useNetworkConnectionState,
  useSettledWSConnectionHealth,
  useWSConnectionState,
} from './connectionState';

async function followHealth(delay: number) {
  const { client, service } = await connectClient();
  client.wsConnection.configState.next({ offlineNotificationDisplayDelayMs: delay });
  // The clock is replaced only after connecting, so the sign-in above runs on real time.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const { result } = renderHook(useSettledWSConnectionHealth, { client });
  await client.getAppSettings();
  const drop = () => flushSync(() => void client.closeConnection());
  // Moving the clock inside `flushSync` makes the state set by a timer visible in `result.current`
  // at once.
  const healthAfter = (ms: number) => {
    flushSync(() => void vi.advanceTimersByTime(ms));
    return result.current;
  };
  return { client, drop, healthAfter, result, service };
}

test('a lost connection shows only after the delay, and its return at once', async () => {
  const { client, drop, healthAfter, result } = await followHealth(2000);

  drop();
  // The loss shows on the 2000th millisecond exactly: 1999 is still healthy, one more is not.
  expect([healthAfter(1999), healthAfter(1)]).toEqual([true, false]);

  await client.openConnection();
  await expect.poll(() => result.current).toBe(true);
});

test('a connection that is back in time never shows as lost', async () => {
  const { client, drop, healthAfter } = await followHealth(2000);

  drop();
  healthAfter(1999);
  await client.openConnection();

  // Regaining health clears the pending timeout, so passing the 2000 mark, at 1999 + 0 + 1,
  // changes nothing.
  expect([healthAfter(0), healthAfter(1)]).toEqual([true, true]);
});

test.each([
  ['without a delay', 0, true],
  ['without a network', 2000, false],
])('%s the loss shows at once', async (_, delay, isOnline) => {
  const { drop, healthAfter, service } = await followHealth(delay);

  service.cut();
  setOnline(isOnline);
  drop();

  // Either case skips the timer and settles while drawing, so no time has to pass.
  expect(healthAfter(0)).toBe(false);
});

test('the time in the background does not count toward the delay', async () => {
  const { healthAfter, service } = await followHealth(2000);

  flushSync(() => setInFront(false));
  // Far beyond the 2000 of the delay, yet no timer runs while the app is away. Coming back starts
  // a full new delay, hence 1999 and 1 again below.
  healthAfter(60_000);
  service.cut();
  flushSync(() => setInFront(true));

  expect([healthAfter(1999), healthAfter(1)]).toEqual([true, false]);
});

test('under a provider that has no client yet, the states are absent', () => {
  const report = vi.fn();
  function Reader() {
    report(useWSConnectionState(), useNetworkConnectionState());
    return null;
  }

  render(
    <ChatProvider value={{} as ChatContextValue}>
      <Reader />
    </ChatProvider>,
  );

  expect(report).toHaveBeenCalledWith(undefined, undefined);
});
