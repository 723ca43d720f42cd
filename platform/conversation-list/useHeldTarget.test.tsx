import { createRef } from 'react';
import { FlatList, type FlatListProps, View } from 'react-native';
import { mount } from '../../testing/mount';
import { painted } from '../../testing/painted';
import type { ConversationListHandle, ConversationListProps } from './types';
import { useHeldTarget } from './useHeldTarget';

const SCREEN = 844;
const TARGET = 20;

/** Newest first. */
const ids = (oldest: number, newest: number) =>
  Array.from({ length: newest - oldest + 1 }, (_, step) => newest - step);
const renderItem = ({ item }: { item: number }) => <View style={{ height: 60 }} testID={`row-${item}`} />;

function distanceFromMiddle(id: number) {
  const box = document.querySelector(`[data-testid="row-${id}"]`)?.getBoundingClientRect();
  return box ? Math.abs((box.top + box.bottom - SCREEN) / 2) : Number.POSITIVE_INFINITY;
}

/** The toolkit's list, as on the phone. It stands at the target when this resolves. */
async function showAtTarget() {
  const ref = createRef<ConversationListHandle>();
  const onContentSizeChange = vi.fn();
  const onViewableItemsChanged = vi.fn();
  let given!: FlatListProps<number>;
  function List(props: ConversationListProps<number>) {
    const held = useHeldTarget(props);
    given = held;
    return <FlatList {...held} />;
  }
  const draw = (data: number[]) => (
    <List
      {...{ data, onContentSizeChange, onViewableItemsChanged, ref, renderItem }}
      initialNumToRender={100}
      inverted
      // Without it the browser would keep the place, which a phone's list does not while it scrolls.
      style={{ overflowAnchor: 'none' } as object}
      keyExtractor={String}
      onScrollToIndexFailed={() => {}}
    />
  );
  const view = mount(draw(ids(0, 39)));
  await expect
    .poll(() => {
      ref.current!.scrollToIndex({ animated: false, index: 39 - TARGET, viewPosition: 0.5 });
      return distanceFromMiddle(TARGET);
    })
    .toBeLessThanOrEqual(2);

  async function addNewerPage() {
    onContentSizeChange.mockClear();
    view.rerender(draw(ids(0, 59)));
    await expect.poll(() => onContentSizeChange).toHaveBeenCalled();
    await painted();
  }
  return {
    addNewerPage,
    drag: () => given.onScrollBeginDrag?.({} as never),
    list: ref.current!,
    onViewableItemsChanged,
    scroll: () => given.onScroll?.({} as never),
    show: (rows: object) => given.onViewableItemsChanged?.(rows as never),
    unmount: view.unmount,
  };
}

beforeEach(() => void vi.useFakeTimers({ toFake: ['Date'] }));
afterEach(() => void vi.useRealTimers());

test('the target of a jump comes back to its place when a page arrives', async () => {
  const { addNewerPage } = await showAtTarget();
  await addNewerPage();
  await expect.poll(() => distanceFromMiddle(TARGET)).toBeLessThanOrEqual(2);
});

test.each<[string, (view: Awaited<ReturnType<typeof showAtTarget>>) => unknown]>([
  ['the reader drags', ({ drag }) => drag()],
  ['the owner scrolls elsewhere', ({ list }) => list.scrollToOffset({ animated: false, offset: 0 })],
  ['some seconds have passed', () => vi.setSystemTime(Date.now() + 5000)],
])('it is let go once %s', async (_, act) => {
  const view = await showAtTarget();
  act(view);
  await view.addNewerPage();
  expect(distanceFromMiddle(TARGET)).toBeGreaterThan(500);
});

test('rows that pass are told of only when no further try has moved the list on', async () => {
  const { drag, list, onViewableItemsChanged, scroll, show } = await showAtTarget();
  vi.useFakeTimers({ toFake: ['Date', 'clearTimeout', 'setTimeout'] });
  const rows = { changed: [], viewableItems: [] };
  const aim = () => list.scrollToIndex({ animated: false, index: 39 - TARGET, viewPosition: 0.5 });
  onViewableItemsChanged.mockClear();
  aim();
  scroll();
  show(rows);
  vi.advanceTimersByTime(300);
  aim();
  // A slow phone has not begun to scroll yet.
  vi.advanceTimersByTime(1000);
  scroll();
  vi.advanceTimersByTime(300);
  expect(onViewableItemsChanged).not.toHaveBeenCalled();
  vi.advanceTimersByTime(200);
  expect(onViewableItemsChanged.mock.calls).toEqual([[rows]]);

  // A reader who scrolls on at once hides nothing.
  aim();
  show(rows);
  drag();
  expect(onViewableItemsChanged).toHaveBeenCalledTimes(2);
  scroll();
  show(rows);
  expect(onViewableItemsChanged).toHaveBeenCalledTimes(3);
});

test('a list that goes at once tells what it showed last', async () => {
  const { list, onViewableItemsChanged, show, unmount } = await showAtTarget();
  onViewableItemsChanged.mockClear();
  list.scrollToIndex({ index: 2, viewPosition: 0.5 });
  const rows = { changed: [], viewableItems: [{ index: 0 }, { index: 1 }, { index: 2 }, { index: 3 }] };
  show({ changed: [], viewableItems: [{ index: 0 }] });
  show(rows);
  unmount();
  expect(onViewableItemsChanged.mock.calls).toEqual([[rows]]);
});
