import { Pressable, ScrollView, Text, View } from 'react-native';
import type { SharedValue } from 'react-native-reanimated';
import { onTestFinished } from 'vitest';
import { commands, page } from 'vitest/browser';
import { drag, flick } from '../../../testing/drag';
import { createDrawCounter, render } from '../../testing';
import { getRightActionsLayout, RightActions } from './RightActions';
import { SwipableWrapper } from './SwipableWrapper';
import { SwipeRegistryProvider, useSwipeRegistryContext } from './SwipeRegistryContext';
import type { SwipeRegistry } from './swipeRegistry';

const box = (testId: string) => page.getByTestId(testId).element().getBoundingClientRect();
const offsetOf = (row: string) => expect.poll(() => Math.round(box(row).x) || 0);

/** Three rows, 100 high, with the buttons "more" and "mute". */
function renderRows() {
  const { Counted, takeDraws } = createDrawCounter();
  const list = { presses: [] as string[], registry: undefined as SwipeRegistry | undefined, takeDraws };
  const items = ['more', 'mute'].map((id) => ({
    action: () => list.presses.push(id),
    Content: () => <Text>{id}</Text>,
    id,
  }));
  function Rows() {
    list.registry = useSwipeRegistryContext();
    return ['a', 'b', 'c'].map((id) => (
      <Counted id={id} key={id}>
        <SwipableWrapper
          swipableProps={{
            renderRightActions: (_, moved) => <RightActions items={items} translation={moved} />,
          }}
          swipeableId={id}
        >
          <Pressable
            onPress={() => list.presses.push(id)}
            style={({ pressed }) => ({ height: 100, opacity: pressed ? 0.5 : 1 })}
            testID={id}
          />
        </SwipableWrapper>
      </Counted>
    ));
  }
  render(
    <SwipeRegistryProvider>
      <ScrollView>
        <Rows />
        <View style={{ height: 2000 }} />
      </ScrollView>
    </SwipeRegistryProvider>,
  );
  return list;
}

describe.each(['mouse', 'finger'] as const)('with a %s', (pointer) => {
  test('a swipe uncovers the buttons, and is no press on the row', async () => {
    const { presses } = renderRows();
    await drag(pointer, [350, 50], [150, 50], () =>
      expect.element(page.getByTestId('a')).toHaveStyle('opacity: 1'),
    );
    await offsetOf('a').toBe(-160);
    await expect.poll(() => Math.round(box('swipe-action-more').x)).toBe(230);

    await page.getByTestId('swipe-action-mute').click();
    await page.getByTestId('b').click();
    expect(presses).toEqual(['mute', 'b']);
  });

  test('a short swipe, or one to the side without buttons, leaves the row shut', async () => {
    const { presses, registry } = renderRows();
    await drag(pointer, [350, 50], [280, 50], () => expect.poll(() => registry!.hasOpen()).toBe(true));
    await drag(pointer, [50, 150], [300, 150], () => expect(box('b').x).toBe(0));
    await offsetOf('a').toBe(0);
    await expect.element(page.getByTestId('swipe-action-mute').first()).not.toBeInTheDocument();
    expect(registry!.hasOpen()).toBe(false);
    expect(presses).toEqual([]);
  });
});

test('a row that is swiped again while it closes opens, and the next tap counts', async () => {
  const { presses } = renderRows();
  await flick([350, 50], [150, 50]);
  await offsetOf('a').toBe(-160);
  await flick([100, 50], [100, 50]);
  await expect.poll(() => box('a').x, { interval: 10 }).toBeGreaterThan(-50);
  await flick([350, 50], [150, 50]);
  await offsetOf('a').toBe(-160);
  await flick([100, 150], [100, 150]);
  await expect.poll(() => presses).toEqual(['b']);
});

test('a row without buttons stays shut', async () => {
  const onPress = vi.fn();
  const renderRightActions = (_: unknown, moved: SharedValue<number>) => (
    <RightActions items={[]} translation={moved} />
  );
  render(
    <SwipableWrapper swipableProps={{ renderRightActions }}>
      <Pressable onPress={onPress} style={{ height: 100 }} testID="row" />
    </SwipableWrapper>,
  );
  await drag('mouse', [350, 50], [50, 50], () => expect(box('row').x).toBeGreaterThan(-30));
  await offsetOf('row').toBe(0);
  await page.getByTestId('row').click();
  expect(onPress).toHaveBeenCalledOnce();
});

test('actions on the left are uncovered by a swipe to the right, and the app hears which way the row moves', async () => {
  const moves: string[] = [];
  const items = [{ action: () => moves.push('pressed'), Content: () => <Text>pin</Text>, id: 'pin' }];
  render(
    <SwipableWrapper
      swipableProps={{
        onSwipeableOpenStartDrag: (direction) => moves.push(`opens to the ${direction}`),
        onSwipeableWillClose: (direction) => moves.push(`closes to the ${direction}`),
        renderLeftActions: (_, moved) => <RightActions items={items} side="left" translation={moved} />,
      }}
    >
      <Pressable style={{ height: 100 }} testID="row" />
    </SwipableWrapper>,
  );
  await drag('mouse', [50, 50], [300, 50]);
  await offsetOf('row').toBe(80);
  await page.getByTestId('swipe-action-pin').click();
  await drag('mouse', [300, 50], [100, 50]);
  await offsetOf('row').toBe(0);
  expect(moves).toEqual(['opens to the right', 'pressed', 'closes to the left']);
});

test('a finger that moves up scrolls the list and opens no row', async () => {
  const { presses, registry } = renderRows();
  await drag('finger', [300, 280], [260, 30]);
  await expect.poll(() => box('a').y).toBeLessThan(-150);
  expect([registry!.hasOpen(), presses]).toEqual([false, []]);
});

test('opening a row closes the open one and redraws no other', async () => {
  const { registry, takeDraws } = renderRows();
  takeDraws();
  await drag('mouse', [350, 50], [100, 50]);
  await drag('mouse', [350, 150], [100, 150]);
  await offsetOf('a').toBe(0);
  await offsetOf('b').toBe(-160);
  expect(registry!.hasOpen()).toBe(true);

  registry!.closeAll();
  await offsetOf('b').toBe(0);
  expect(registry!.hasOpen()).toBe(false);
  expect(Object.keys(takeDraws()).sort()).toEqual(['a', 'b']);
});

test.each([
  ['a press on it', [100, 50]],
  ['a swipe back', [300, 50]],
] as const)('%s shuts an open row and does nothing else', async (_, to) => {
  const { presses } = renderRows();
  await drag('mouse', [350, 50], [100, 50]);
  await offsetOf('a').toBe(-160);
  await drag('mouse', [100, 50], to);
  await offsetOf('a').toBe(0);
  expect(presses).toEqual([]);
});

/** Every animation stands still. */
function holdFrames() {
  const frame = window.requestAnimationFrame.bind(window);
  const time = performance.now();
  vi.spyOn(window, 'requestAnimationFrame').mockImplementation((step) => frame(() => step(time)));
}

const tap = (x: number) => commands.mouse([x, 50, 'down'], [x, 50, 'up']);

test('a row that was barely moved takes the next press at once', async () => {
  const { presses, registry } = renderRows();
  await drag('mouse', [350, 50], [335, 50], holdFrames);
  await expect.poll(registry!.hasOpen).toBe(false);
  await tap(100);
  expect(presses).toEqual(['a']);
});

test('a row that closes takes no press, nor do its buttons: a double tap would mute and unmute', async () => {
  const { presses, registry } = renderRows();
  await drag('mouse', [350, 50], [100, 50]);
  await offsetOf('a').toBe(-160);
  holdFrames();
  registry!.closeAll();
  await expect.poll(registry!.hasOpen).toBe(false);
  await tap(350);
  await tap(100);
  expect(presses).toEqual([]);

  vi.restoreAllMocks();
  await page.getByTestId('a').click();
  expect(presses).toEqual(['a']);
});

test('from right to left the buttons stand at the left, the first one innermost', async () => {
  document.dir = 'rtl';
  onTestFinished(() => document.documentElement.removeAttribute('dir'));
  renderRows();
  await drag('mouse', [50, 50], [300, 50]);
  await offsetOf('a').toBe(160);
  await expect
    .poll(() => ['mute', 'more'].map((id) => Math.round(box(`swipe-action-${id}`).x)))
    .toEqual([0, 80]);
});

test.each([
  [0, 0, 0],
  [1, 80, 80],
  [4, 240, 60],
])('%d buttons take %d, each %d', (count, containerWidth, itemWidth) => {
  expect(getRightActionsLayout(count)).toEqual({ containerWidth, itemWidth });
});
