/*
 * Drives the manager on fake timers, to check when a record leaves the list and when the list must
 * stay untouched.
 */
import { NotificationManager } from './NotificationManager';

const origin = { emitter: 'Test' };

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test('the clock runs only once started, and starts anew', () => {
  const manager = new NotificationManager();
  const id = manager.add({ message: 'Pinned', origin, options: { duration: 3000 } });
  vi.advanceTimersByTime(10_000);
  manager.startTimeout(id);
  vi.advanceTimersByTime(2000);
  manager.startTimeout(id);
  // This is 4999 ms after the first start, so a first clock left running would have removed the
  // record at 3000.
  vi.advanceTimersByTime(2999);
  expect(manager.notifications).toMatchObject([{ id, message: 'Pinned', duration: 3000 }]);
  vi.advanceTimersByTime(1);
  expect(manager.notifications).toEqual([]);
});

test('a record without duration stays, and removing an unknown one changes nothing', () => {
  const manager = new NotificationManager();
  manager.startTimeout(manager.add({ message: 'Stays', origin }));
  const before = manager.notifications;
  vi.runAllTimers();
  manager.remove('unknown');
  // The same array proves that the store was given no new state.
  expect(manager.notifications).toBe(before);
});
