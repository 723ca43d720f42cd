/*
 * Checks `reuse`, the one-time signal of `SignalStore`, and a store merged from two others. Each
 * test builds its own values and depends on no other.
 */
import { reuse } from '../../shared';
import { isPatch, MergedStateStore } from './MergedStateStore';
import { SignalStore } from './SignalStore';
import { StateStore } from './StateStore';

test('reuse keeps every object whose content is unchanged', () => {
  const previous = { text: 'a', files: [{ url: 'x' }, { url: 'y' }], groups: { like: 1, love: 1 } };
  expect(reuse(previous, structuredClone(previous))).toBe(previous);

  const next = reuse(previous, { text: 'a', files: [{ url: 'x' }], groups: { love: 1, like: 1 } });
  expect(next.files).toEqual([{ url: 'x' }]);
  expect(next.files[0]).toBe(previous.files[0]);
  // `toEqual` ignores the order of keys, so it is compared apart: equal counts in a new order must
  // come out in the new order.
  expect(Object.keys(next.groups)).toEqual(['love', 'like']);
});

test('a signal is seen once each time, and not by who comes later', () => {
  const signals = new SignalStore();
  const seen: unknown[] = [];
  signals.state.subscribe(({ signal }) => signal && seen.push(signal));
  signals.signal();
  signals.signal();
  expect(new Set(seen).size).toBe(2);
  // Nothing stays in the state once the subscribers were told, so whoever reads it later finds no
  // signal.
  expect(signals.state.getLatestValue().signal).toBeUndefined();
});

test('a merged store follows both of its sources until it is disposed of', () => {
  const [first, second] = [new StateStore({ a: 1 }), new StateStore({ b: 1 })];
  const merged = new MergedStateStore(first, second);
  first.next({ a: 2 });
  second.next({ b: 2 });
  merged.dispose();
  // Comes after `dispose`, so `a` must stay at 2.
  first.next({ a: 3 });
  expect(merged.getLatestValue()).toEqual({ a: 2, b: 2 });
  expect([isPatch(() => 1), isPatch({})]).toEqual([true, false]);
});
