import { msToNs, nowNs } from '../../protocol';
import { DEFAULT_TIMING, Timers } from '../Timers';
import { CooldownTimer } from './CooldownTimer';

test.each([
  ['a message just sent', 0, [3, 2, 1, 0]],
  ['a message sent a while ago', -1500, [2, 1, 0]],
  ['a service whose clock is ahead', 60_000, [3, 2, 1, 0]],
])('slow mode counts whole seconds down after %s', (_, offsetMs, expected) => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const timer = new CooldownTimer(new Timers(DEFAULT_TIMING));
  const seen: unknown[] = [];
  timer.state.subscribe(({ cooldownRemaining }) => seen.push(cooldownRemaining));
  timer.setCooldown(3);
  timer.noteOwnMessage(nowNs() + msToNs(offsetMs));
  vi.advanceTimersByTime(3000);
  expect(seen).toEqual(expected);
  expect(vi.getTimerCount()).toBe(0);
});
