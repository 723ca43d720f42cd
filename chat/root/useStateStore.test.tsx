/*
 * Checks that a view following a store redraws only for what it picked, and that a new store,
 * selector or callback counts from the very draw that brings it. The proof is mostly in `draws`,
 * the number of draws so far. Store changes that should redraw go through `flushSync`, so that the
 * drawing is over before the next expectation.
 */
import { StateStore } from '../../clients/chat';
import { flushSync, renderHook } from '../testing';
import { useStableCallback } from './useStableCallback';
import { useStateStore } from './useStateStore';

interface Room {
  people: Set<string>;
  title: string;
}

const createRoom = (title = 'Kitchen') => new StateStore<Room>({ people: new Set(['ann']), title });
const selectPeople = ({ people }: Room) => ({ people });

test('a view redraws only when a field that it picked is no longer identical', () => {
  const room = createRoom();
  const { result } = renderHook(() => useStateStore(room, selectPeople));

  flushSync(() => room.partialNext({ title: 'Garden' }));
  expect(result.draws).toBe(1);

  // The set holds the same person but is another object, and that alone makes the pick count as
  // changed.
  flushSync(() => room.partialNext({ people: new Set(['ann']) }));
  expect(result.draws).toBe(2);
});

test('another store takes effect in the same draw, and the old one is let go', () => {
  const [kitchen, garden] = [createRoom(), createRoom('Garden')];
  const select = vi.fn(({ title }: Room) => title);
  const { result, rerender, unmount } = renderHook((room?: StateStore<Room>) => useStateStore(room, select));
  expect(result.current).toBeUndefined();

  rerender(kitchen);
  rerender(garden);
  expect(result).toEqual({ current: 'Garden', draws: 3 });

  // Forgets the calls made while drawing. From here a call could only come from a subscription
  // left behind: to the kitchen after the switch, or to the garden after the unmount.
  select.mockClear();
  kitchen.partialNext({ title: 'Hall' });
  unmount();
  garden.partialNext({ title: 'Hall' });
  expect(select).not.toHaveBeenCalled();
});

test('another selector takes effect in the same draw, and an equal pick keeps its identity', () => {
  const room = createRoom();
  const { result, rerender } = renderHook(
    (name: string) => useStateStore(room, ({ people }) => ({ present: people.has(name) })),
    { initialProps: 'ann' },
  );
  // The selector is written inline, so each draw brings a new one that builds a new record. The
  // identity holds only because an equal pick is swapped for the previous one.
  const first = result.current;

  rerender('ann');
  expect(result.current).toBe(first);

  rerender('bo');
  expect(result).toEqual({ current: { present: false }, draws: 3 });
});

test('a selector that builds new lists causes no endless redraws', () => {
  const room = createRoom();
  const { result } = renderHook(() => useStateStore(room, ({ people }) => ({ names: [...people] })));

  expect(result).toEqual({ current: { names: ['ann'] }, draws: 1 });
});

test('a stable callback kept from the first draw runs the function of the latest', () => {
  const { result, rerender } = renderHook((base: number) => useStableCallback((n: number) => base + n), {
    initialProps: 1,
  });
  const kept = result.current;

  rerender(10);

  expect(result.current).toBe(kept);
  // 10 + 5: had the kept callback held on to the function of the first draw, it would give 6.
  expect(kept(5)).toBe(15);
});
