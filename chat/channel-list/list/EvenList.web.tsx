/*
 * A browser list for rows of one height that keeps only a slice of them in the document. The slice
 * sits in a block as high as all the rows, so the scroll bar is right from the start. After each
 * render, layout or scroll the list measures its scroller and may ask for another slice. Drawing
 * that is a render too, so the measuring repeats until no further slice is due. The end is
 * reported only while the slice reaches the last row.
 */
import {
  type Component,
  type ComponentType,
  isValidElement,
  memo,
  type ReactElement,
  type Ref,
  type RefObject,
  startTransition,
  useEffect,
  useImperativeHandle,
  useRef,
  useState,
} from 'react';
import { type FlatList, type FlatListProps, type ListRenderItem, ScrollView } from 'react-native';
import { useStableCallback } from '../../root/useStableCallback';
import { nextSpan, type Span } from './drawnRows';
import { MovingCell } from './MovingCell';

type Handle<Item> = Omit<FlatList<Item>, 'getScrollResponder' | 'setNativeProps' | keyof Component> & {
  getScrollResponder: () => unknown;
};
type Props<Item> = FlatListProps<Item> & { ref?: Ref<Handle<Item>> };
type Scroller = RefObject<(ScrollView & HTMLElement) | null>;

const NO_SEPARATORS = { highlight() {}, unhighlight() {}, updateProps() {} };

const draw = (Part: ComponentType | ReactElement | null | undefined) =>
  !Part || isValidElement(Part) ? Part : <Part />;

function PlainCell<Item>(props: { index: number; item: Item; renderItem?: ListRenderItem<Item> | null }) {
  const { index, item, renderItem } = props;
  return <MovingCell index={index}>{renderItem?.({ index, item, separators: NO_SEPARATORS })}</MovingCell>;
}

/**
 * A moved slice draws only the rows new to it, as long as `index`, `item` and `renderItem` keep
 * their identity. The cast gives back the type parameter that `memo` loses.
 */
const Cell = memo(PlainCell) as typeof PlainCell;

function createHandle<Item>(scroller: Scroller, rowHeight: number, findRow: (item: Item) => number) {
  const handle: Handle<Item> = {
    flashScrollIndicators() {},
    getNativeScrollRef: () => scroller.current,
    getScrollableNode: () => scroller.current,
    getScrollResponder: () => scroller.current?.getScrollResponder(),
    recordInteraction() {},
    scrollToEnd: (options) => scroller.current?.scrollToEnd({ animated: options?.animated ?? true }),
    scrollToIndex({ animated, index, viewOffset = 0, viewPosition = 0 }) {
      // `viewPosition` shares out the space that one row leaves free. With rows of 80 in a view of
      // 480, index 10 at position 0.5 gives 800 - 0.5 * 400 = 600, which puts the row in the
      // middle.
      const room = (scroller.current?.clientHeight ?? 0) - rowHeight;
      handle.scrollToOffset({ animated, offset: index * rowHeight - viewPosition * room - viewOffset });
    },
    scrollToItem({ item, ...place }) {
      // An item that is not in the data gives -1, and the call then does nothing.
      const index = findRow(item);
      if (index >= 0) handle.scrollToIndex({ ...place, index });
    },
    scrollToOffset: ({ animated, offset }) =>
      scroller.current?.scrollTo({ animated: animated ?? true, y: offset }),
  };
  return handle;
}

/** Rows are drawn in slices between the frames, one small batch after the other. */
function useDrawnRows(scroller: Scroller, firstSpan: Span, count: number, rowHeight: number) {
  const [drawn, setDrawn] = useState(firstSpan);
  // Kept in a ref, because noting an offset or a direction must not cause a render.
  const latest = useRef({ asked: drawn, isGoingDown: true, offset: 0 }).current;

  const drawMore = () => {
    // Without a height the list is not laid out or is hidden, and the measurements would mean
    // nothing.
    if (!scroller.current?.clientHeight) return;
    const { clientHeight, scrollTop } = scroller.current;
    // Calls that come from a render or a layout often find the offset unchanged; the last
    // direction then stays.
    if (scrollTop !== latest.offset) latest.isGoingDown = scrollTop > latest.offset;
    latest.offset = scrollTop;
    // Only one batch is under way at a time. `asked` and `drawn` are the same object again once
    // the requested slice has been drawn, and the effect after that render comes back here.
    if (latest.asked !== drawn || count === 0) return;
    const first = Math.max(0, Math.floor(scrollTop / rowHeight));
    // `end` is exclusive. With rows of 80, an offset of 200 and a height of 480, the screen spans
    // rows 2 to 9, so row 8 is the last one partly in view.
    const screen = { first, end: Math.ceil((scrollTop + clientHeight) / rowHeight) };
    const next = nextSpan(drawn, screen, count, latest.isGoingDown);
    if (!next) return;
    latest.asked = next;
    // As a transition the drawing can be interrupted, so scrolling and input go first.
    startTransition(() => setDrawn(next));
  };

  // The data may have shrunk since the slice was chosen. A slice of 10 to 20 becomes 10 to 12 with
  // 12 rows left, and an empty 5 to 5 with 5.
  return { drawMore, end: Math.min(drawn.end, count), first: Math.min(drawn.first, count) };
}

/** Tells of the end once for each length, and again when the reader comes back to it. */
function useEndReport<Item>(scroller: Scroller, { data, onEndReached, onEndReachedThreshold }: Props<Item>) {
  const toldAt = useRef<number>(undefined);
  return () => {
    if (!scroller.current?.clientHeight || !data?.length) return;
    const { clientHeight, scrollHeight, scrollTop } = scroller.current;
    const distanceFromEnd = Math.floor(scrollHeight - clientHeight - scrollTop);
    // The threshold counts in heights of the view: 0.1 in a view of 600 means 60 pixels from the
    // end.
    const isNear = distanceFromEnd <= (onEndReachedThreshold ?? 0) * clientHeight;
    const isNews = isNear && toldAt.current !== data.length;
    // Written after `isNews` has read the old value. Moving away from the end clears it, so coming
    // back reports again even at the same length.
    toldAt.current = isNear ? data.length : undefined;
    if (isNews) onEndReached?.({ distanceFromEnd });
  };
}

/**
 * In a browser the toolkit's list draws all rows that a fling uncovers in one go, and all its cells again with
 * them. This one knows only those of its props that the chat list sets.
 */
export function EvenList<Item>(props: Props<Item>) {
  const { data, initialNumToRender = 0, keyExtractor, renderItem } = props;
  const scroller: Scroller = useRef(null);
  const count = data?.length ?? 0;
  // The first row's layout speaks for all of them, so the caller must give `getItemLayout`; every
  // position here is a multiple of this height.
  const rowHeight = props.getItemLayout?.(data, 0).length ?? 0;
  const start = props.initialScrollIndex ?? 0;
  const firstSpan = { first: start, end: start + initialNumToRender };
  const { drawMore, end, first } = useDrawnRows(scroller, firstSpan, count, rowHeight);
  const reportEnd = useEndReport(scroller, props);
  const look = useStableCallback(() => {
    drawMore();
    if (end === count) reportEnd();
  });
  // Without a dependency list on purpose: each render must look again, or the chain of batches
  // would stop after the first.
  useEffect(() => look());
  const findRow = useStableCallback((item: Item) => Array.from(data ?? []).indexOf(item));
  useImperativeHandle(props.ref, () => createHandle(scroller, rowHeight, findRow), [findRow, rowHeight]);

  // `at` counts within the slice, so `first` is added to give cells and keys the index in the
  // whole data.
  const cells = Array.from(data ?? [])
    .slice(first, end)
    .map((item, at) => (
      <Cell index={first + at} item={item} key={keyExtractor?.(item, first + at)} renderItem={renderItem} />
    ));
  // The padding stands in for the rows above the slice and, with `border-box`, is part of the
  // fixed height. With 100 rows of 80 the block stays 8000 high, and a slice from row 20 starts at
  // 1600.
  return (
    <ScrollView
      contentContainerStyle={props.contentContainerStyle}
      onLayout={look}
      onScroll={(event) => {
        props.onScroll?.(event);
        look();
      }}
      ref={scroller}
      refreshControl={props.refreshControl}
      scrollEventThrottle={1}
      style={props.style}
      testID={props.testID}
    >
      {count === 0 ? (
        draw(props.ListEmptyComponent)
      ) : (
        <div style={{ boxSizing: 'border-box', height: count * rowHeight, paddingTop: first * rowHeight }}>
          {cells}
        </div>
      )}
      {draw(props.ListFooterComponent)}
    </ScrollView>
  );
}
