/*
 * Exercises the rules of a notification list against a real manager, without rendering anything.
 * The helper plays the part of a list: it picks the candidates of one place, hands them to the
 * keeper and reports which one is shown. Fake timers drive both the creation times and the clocks
 * that remove notifications.
 */
import { NotificationManager, type NotificationOptions } from '../../../clients/chat';
import { createListKeeper, placeArrivingNotifications, selectNotification, serveTarget } from './listRules';
import { isNotificationForTarget } from './targets';

const here = { hostId: 'here', panel: 'channel' };
const HERE = 'target:channel:here';
const ELSEWHERE = 'target:channel:elsewhere';
const actions = [{ handler() {}, label: 'Undo' }];

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/**
 * Each call makes a new manager and keeper, because the keeper remembers the last shown id between
 * calls.
 */
function setUp() {
  const manager = new NotificationManager();
  const keep = createListKeeper(manager);
  return {
    manager,
    keep,
    add: (message: string, options?: NotificationOptions) =>
      manager.add({ message, options, origin: { emitter: 'Test' } }),
    held: () => manager.notifications.map(({ message }) => message),
    // The order follows a list's: the keeper is called with the same candidates from which the
    // shown one is chosen, and it drops the rest from the manager.
    show() {
      const candidates = manager.notifications.filter((record) => isNotificationForTarget(record, here));
      keep(candidates);
      return selectNotification(candidates)?.message;
    },
  };
}

// The gap sets the creation times apart. With a gap of 0 they are equal, and the record added
// later wins.
test.each([
  { rule: 'the newer of two timed ones', durations: [3000, 3000], gap: 1, shown: '1' },
  { rule: 'the later of two of one moment', durations: [3000, 3000], gap: 0, shown: '1' },
  { rule: 'a persistent one before a newer timed one', durations: [0, 3000], gap: 1, shown: '0' },
  { rule: 'one without a duration as persistent', durations: [undefined, 3000], gap: 1, shown: '0' },
  { rule: 'the newest persistent one', durations: [0, 3000, 0, 3000], gap: 1, shown: '2' },
])("a list shows $rule and removes its place's others", ({ durations, gap, shown }) => {
  const { add, held, show } = setUp();
  add('elsewhere', { tags: [ELSEWHERE] });
  for (const [index, duration] of durations.entries()) {
    add(String(index), { duration, tags: [HERE] });
    vi.advanceTimersByTime(gap);
  }
  expect(show()).toBe(shown);
  expect(held()).toEqual(['elsewhere', shown]);
});

// Actions raise a short duration to 5000 ms but leave 8000 as it is. An empty list of actions does
// not count.
test.each([
  { options: { duration: 3000 }, lasts: 3000 },
  { options: { actions: [], duration: 3000 }, lasts: 3000 },
  { options: { actions, duration: 3000 }, lasts: 5000 },
  { options: { actions, duration: 8000 }, lasts: 8000 },
])('$options lasts $lasts ms from its first showing', ({ options, lasts }) => {
  const { add, held, show } = setUp();
  add('a', { ...options, tags: [HERE] });
  // A minute in the manager, far beyond each duration, must not use up any time before the first
  // showing.
  vi.advanceTimersByTime(60_000);
  show();
  vi.advanceTimersByTime(lasts - 1);
  expect(show()).toBe('a');
  vi.advanceTimersByTime(1);
  expect(held()).toEqual([]);
});

// Actions lengthen only a duration that exists. A duration of 0 stays without a limit.
test('a persistent notification with an action has no clock', () => {
  const { add, held, show } = setUp();
  add('a', { actions, duration: 0, tags: [HERE] });
  show();
  vi.runAllTimers();
  expect(held()).toEqual(['a']);
});

test('a notification that was kept from view and comes back is timed anew', () => {
  const { add, held, keep, show } = setUp();
  add('a', { duration: 3000, tags: [HERE] });
  show();
  vi.advanceTimersByTime(2000);
  // An empty showing makes the keeper forget the id. The next one starts the full 3000 ms again,
  // so the notification outlives the 1000 ms that were left of the first run.
  keep([]);
  show();
  vi.advanceTimersByTime(2999);
  expect(held()).toEqual(['a']);
});

test('a list takes in what arrives without a place, and takes only its own with it when it goes', () => {
  const { add, held, manager, show } = setUp();
  add('before the list');
  placeArrivingNotifications(manager);
  const leave = serveTarget(manager, here);
  add('unplaced');
  expect(show()).toBe('unplaced');

  add('elsewhere', { tags: [ELSEWHERE] });
  // This one carries the tag of the place as well, yet stays after the list leaves because it is a
  // system notification.
  add('system', { tags: ['system', HERE] });
  leave();
  // With no place being served any more, it arrives untagged and is kept.
  add('after the list');
  expect(held()).toEqual(['before the list', 'elsewhere', 'system', 'after the list']);
});
