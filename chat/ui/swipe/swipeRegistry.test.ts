import { createSwipeRegistry } from './swipeRegistry';

function registryOf(...ids: string[]) {
  const registry = createSwipeRegistry();
  const closed: string[] = [];
  const unregister = ids.map((id) => registry.registerSwipeable(id, () => closed.push(id)));
  return { closed, registry, unregister };
}

test('opening a row closes only the other open rows', () => {
  const { closed, registry } = registryOf('a', 'b', 'c');
  registry.notifyWillOpen('a');
  registry.notifyWillOpen('a');
  expect(closed).toEqual([]);

  registry.notifyWillOpen('b');
  registry.updateOpenTracker('a', false);
  expect(closed).toEqual(['a']);
  expect(registry.hasOpen()).toBe(true);
});

test('closing all reaches shut rows too, and leaves it to the rows to report', () => {
  const { closed, registry } = registryOf('a', 'b');
  registry.notifyWillOpen('b');
  registry.closeAll();
  expect(closed).toEqual(['a', 'b']);
  expect(registry.hasOpen()).toBe(true);
});

test('a row that is gone, or never came, is not open', () => {
  const { registry, unregister } = registryOf('a');
  registry.notifyWillOpen('a');
  unregister[0]!();
  registry.updateOpenTracker('stranger', true);
  expect(registry.hasOpen()).toBe(false);
});

test('a stale undo leaves the newer row of the same id', () => {
  const { closed, registry, unregister } = registryOf('a', 'a');
  unregister[0]!();
  registry.closeAll();
  expect(closed).toEqual(['a']);
});
