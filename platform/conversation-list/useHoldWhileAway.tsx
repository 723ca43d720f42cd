import { useRef, useState } from 'react';
import { ScrollView, type ScrollViewProps } from 'react-native';
import type { ConversationListProps } from './types';

/** No row ever stands at this place. */
const NOWHERE = 1_000_000;
const HOLDING_NONE = { minIndexForVisible: NOWHERE };

/** Told of a place without a row, the phone would go on holding the last one. */
const renderScroller = ({ maintainVisibleContentPosition: held, ...props }: ScrollViewProps) => (
  <ScrollView
    {...props}
    maintainVisibleContentPosition={held && held.minIndexForVisible < NOWHERE ? held : undefined}
  />
);

/**
 * When rows come in at its start, the toolkit's list waits for the scroll by which the phone holds the others in place,
 * and tells of no visible rows until then. That scroll never comes where all rows fit, nor for a message that takes
 * the place of a typing bubble. So nothing is held at the start: new rows show there by themselves.
 */
export function useHoldWhileAway<Item>(props: ConversationListProps<Item>): ConversationListProps<Item> {
  const [isScrollable, setScrollable] = useState(false);
  const [isAway, setAway] = useState(false);
  const heights = useRef({ content: 0, list: 0 });
  const held = props.maintainVisibleContentPosition;
  const followsWithin = held?.autoscrollToTopThreshold;

  function note(measured: Partial<typeof heights.current>) {
    const { content, list } = Object.assign(heights.current, measured);
    setScrollable(list > 0 && content > list);
  }

  const holds = isScrollable && (isAway || followsWithin == null);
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
      setAway(event.nativeEvent.contentOffset.y > (followsWithin ?? 0));
      props.onScroll?.(event);
    },
    renderScrollComponent: props.renderScrollComponent ?? (props.onRefresh ? undefined : renderScroller),
  };
}
