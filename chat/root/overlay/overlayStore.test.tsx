/*
 * Checks the overlay's life from opening to the end of its close, with the actions that wait for
 * that end, and also the blacklist of hosts and the measuring of views. The overlay store is
 * shared by the whole module, so state carries over from one test to the next unless it is ended
 * or reset.
 */
import type { View } from 'react-native';
import { expect, onTestFinished, test, vi } from 'vitest';
import { windowOrigin } from '../../../platform';
import { render, renderHook } from '../../testing';
import { useClosingPortalHostBlacklist } from './closingPortals';
import { isMeasuredRectBogus, measureInWindow } from './measureInWindow';
import {
  closeOverlay,
  finalizeCloseOverlay,
  openOverlay,
  overlayStore,
  scheduleActionOnClose,
} from './overlayStore';

const state = () => overlayStore.getLatestValue();

test('without an overlay an action runs at once', () => {
  const action = vi.fn();
  scheduleActionOnClose(action);
  expect(action).toHaveBeenCalledOnce();
});

test('actions wait for the end of the close and run in order, past one that fails', async () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  onTestFinished(() => warn.mockRestore());
  render(null);
  const log: unknown[] = [];
  openOverlay('one');
  closeOverlay();
  // The id is read when the action runs, after its own await; the expected `undefined` shows that
  // the overlay had already ended by then.
  scheduleActionOnClose(async () => log.push(await Promise.resolve('first'), state().id));
  // A rejected action is reported by a warning and must not hold back the one behind it.
  scheduleActionOnClose(() => Promise.reject(new Error('No')));
  scheduleActionOnClose(() => log.push('third'));
  expect(log).toEqual([]);

  await expect.poll(() => log).toEqual(['first', undefined, 'third']);
  expect(warn).toHaveBeenCalledWith(
    'A message overlay action failed after the overlay closed:',
    new Error('No'),
  );
});

test('when the last overlay root goes, the overlay ends and nothing that waited runs', async () => {
  const { unmount } = render(null);
  // Stays open until the test resolves it, which keeps the next action waiting in the queue across
  // the unmount.
  const slow = Promise.withResolvers<void>();
  const action = vi.fn();
  openOverlay('one');
  scheduleActionOnClose(() => slow.promise);
  scheduleActionOnClose(action);
  finalizeCloseOverlay();
  openOverlay({ id: 'two', messageId: 'message' });
  // The same spy now waits in two ways: behind the slow action of the first overlay, and for the
  // close of the second.
  scheduleActionOnClose(action);

  unmount();
  // Released only after the unmount, when a queue that had survived would go on to the spy.
  slow.resolve();
  expect(state()).toMatchObject({ closing: false, id: undefined, messageId: undefined });

  render(null);
  openOverlay('three');
  // Awaiting an action of a third overlay gives the dropped ones time to run if they still could,
  // so the last expectation isn't checked too early.
  const last = new Promise((resolve) => scheduleActionOnClose(() => resolve(true)));
  closeOverlay();
  await last;
  expect(action).not.toHaveBeenCalled();
});

test('the latest blacklist holds, and the earlier one again when it goes', async () => {
  const blacklist = () => state().closingPortalHostBlacklist;
  // The doubled name also checks that duplicates are removed before the list is published.
  renderHook(() => useClosingPortalHostBlacklist(['a', 'a']));
  const later = renderHook((enabled: boolean) => useClosingPortalHostBlacklist(['b'], enabled), {
    initialProps: true,
  });
  await expect.poll(blacklist).toEqual(['b']);
  // Disabling the hook runs the same cleanup as an unmount would, while the component stays.
  later.rerender(false);
  await expect.poll(blacklist).toEqual(['a']);
});

test('an empty, endless or far-off rectangle is bogus, and a missing view cannot be measured', async () => {
  // The limit itself is still accepted: twice the screen width passes, one more is bogus.
  const far = 2 * screen.width;
  expect(isMeasuredRectBogus(-far, 0, 1, 1)).toBe(false);
  expect(isMeasuredRectBogus(far + 1, 0, 1, 1)).toBe(true);
  expect(isMeasuredRectBogus(0, 0, 0, 1)).toBe(true);
  expect(isMeasuredRectBogus(0, Number.NaN, 1, 1)).toBe(true);
  await expect(measureInWindow({ current: null }, { top: 0 })).rejects.toThrow(
    'The native handle could not be found',
  );
});

/**
 * Answers in the order x, y, width, height, page x, page y. Its 500 differs from the 100 of the
 * bounding rectangle, so the result shows which source was used.
 */
const measure = (answer: (...numbers: number[]) => void) => answer(0, 0, 30, 40, 10, 500);

// 124 is the rectangle's 100 plus the top inset of 24. A width of 0 makes the rectangle bogus, and
// the page's 500 is taken without an inset. Without a `measure` function the bogus rectangle is
// used after all, again as 124.
test.for([
  { when: 'the window counts from its edge', isBelowTopInset: false, view: { measure }, width: 30, y: 100 },
  {
    when: 'it counts from below the status bar',
    isBelowTopInset: true,
    view: { measure },
    width: 30,
    y: 124,
  },
  {
    when: 'the page stands in for a bogus answer',
    isBelowTopInset: true,
    view: { measure },
    width: 0,
    y: 500,
  },
  { when: 'nothing can stand in for it', isBelowTopInset: true, view: {}, width: 0, y: 124 },
])('a view stands at $y when $when', async ({ isBelowTopInset, view, width, y }) => {
  // The platform object is shared, so the reset is registered as a hook that also runs when an
  // expectation fails.
  windowOrigin.isBelowTopInset = isBelowTopInset;
  onTestFinished(() => {
    windowOrigin.isBelowTopInset = false;
  });
  const current = { ...view, getBoundingClientRect: () => ({ height: 40, width, x: 10, y: 100 }) };
  expect(await measureInWindow({ current: current as unknown as View }, { top: 24 })).toMatchObject({
    x: 10,
    y,
  });
});
