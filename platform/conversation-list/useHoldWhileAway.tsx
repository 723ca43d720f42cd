import { useCallback, useEffect, useRef, useState } from 'react';
import {
  type NativeScrollEvent,
  type NativeSyntheticEvent,
  ScrollView,
  type ScrollViewProps,
} from 'react-native';
import type { ConversationListProps } from './types';

/** No row ever stands at this place. */
const NOWHERE = 1_000_000;
const HOLDING_NONE = { minIndexForVisible: NOWHERE };

const scrollEvent = ({ content, list, offset }: { content: number; list: number; offset: number }) =>
  ({
    nativeEvent: {
      contentOffset: { x: 0, y: offset },
      contentSize: { height: content, width: 0 },
      layoutMeasurement: { height: list, width: 0 },
      zoomScale: 1,
    },
    timeStamp: performance.now(),
  }) as NativeSyntheticEvent<NativeScrollEvent>;

/**
 * When rows come in at its start, the toolkit's list waits for the scroll by which the phone holds the others in place,
 * and tells of no visible rows until then. That scroll never comes where all rows fit, nor for a message that takes
 * the place of a typing bubble. So nothing is held at the start: new rows show there by themselves. Only an owner that
 * follows no rows, as while a message is lifted, has them held there too, and the list is told its place afterwards.
 */
export function useHoldWhileAway<Item>(props: ConversationListProps<Item>): ConversationListProps<Item> {
  const [isScrollable, setScrollable] = useState(false);
  const [isAway, setAway] = useState(false);
  const place = useRef({ content: 0, list: 0, offset: 0 });
  const tellScroll = useRef<ScrollViewProps['onScroll']>(undefined);
  const held = props.maintainVisibleContentPosition;
  const followsWithin = held?.autoscrollToTopThreshold;

  function note(measured: Partial<typeof place.current>) {
    const { content, list } = Object.assign(place.current, measured);
    setScrollable(list > 0 && content > list);
  }

  const holds = isScrollable && (isAway || followsWithin == null);
  const wasHolding = useRef(false);
  useEffect(() => {
    if (wasHolding.current && !holds) tellScroll.current?.(scrollEvent(place.current));
    wasHolding.current = holds;
  }, [holds]);

  const renderScroller = useCallback(
    ({ maintainVisibleContentPosition: held, ...props }: ScrollViewProps) => {
      tellScroll.current = props.onScroll;
      // Told of a place without a row, the phone would go on holding the last one.
      const isHeld = held && held.minIndexForVisible < NOWHERE;
      return <ScrollView {...props} maintainVisibleContentPosition={isHeld ? held : undefined} />;
    },
    [],
  );

  return {
    ...props,
    maintainVisibleContentPosition: held && !holds ? HOLDING_NONE : held,
    onContentSizeChange(width, height) {
      note({ content: height });
      props.onContentSizeChange?.(width, height);
    },
    onLayout(event) {
      note({ list: event.nativeEvent.layout.height });
      props.onLayout?.(event);
    },
    onScroll(event) {
      place.current.offset = event.nativeEvent.contentOffset.y;
      setAway(place.current.offset > (followsWithin ?? 0));
      props.onScroll?.(event);
    },
    renderScrollComponent: props.renderScrollComponent ?? (props.onRefresh ? undefined : renderScroller),
  };
}
