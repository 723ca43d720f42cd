import { useRef, useState } from 'react';
import type { ConversationListProps } from './types';

/** No row ever stands at this place. */
const HOLDING_NONE = { minIndexForVisible: 1_000_000 };

/**
 * When rows come in at its start, the toolkit's list waits for the scroll by which the phone holds the others in place,
 * and tells of no visible rows until then. Rows that fit the screen never scroll, so there it must hold none.
 */
export function useHoldWhereItScrolls<Item>(props: ConversationListProps<Item>): ConversationListProps<Item> {
  const [isScrollable, setScrollable] = useState(false);
  const heights = useRef({ content: 0, list: 0 });

  function note(measured: Partial<typeof heights.current>) {
    const { content, list } = Object.assign(heights.current, measured);
    setScrollable(list > 0 && content > list);
  }

  const held = props.maintainVisibleContentPosition;
  return {
    ...props,
    maintainVisibleContentPosition: held && !isScrollable ? HOLDING_NONE : held,
    onContentSizeChange(width, height) {
      note({ content: height });
      props.onContentSizeChange?.(width, height);
    },
    onLayout(event) {
      note({ list: event.nativeEvent.layout.height });
      props.onLayout?.(event);
    },
  };
}
