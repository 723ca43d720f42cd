import { useImperativeHandle, useRef } from 'react';
import { FlatList } from 'react-native';
import { BottomUpList } from './browser/BottomUpList';
import type { ConversationListProps } from './types';

/** The toolkit's list, whose own `setNativeProps` throws in a browser. */
function TopDownList<Item>({ ref, ...props }: ConversationListProps<Item>) {
  const list = useRef<FlatList<Item>>(null);
  useImperativeHandle(
    ref,
    () => ({
      scrollToEnd: (options) => list.current?.scrollToEnd(options),
      scrollToIndex: (options) => list.current?.scrollToIndex(options),
      scrollToOffset: (options) => list.current?.scrollToOffset(options),
      setNativeProps({ scrollEnabled }) {
        const scroller: HTMLElement | undefined = list.current?.getScrollableNode();
        if (scroller) scroller.style.overflowY = scrollEnabled ? '' : 'hidden';
      },
    }),
    [],
  );
  return <FlatList {...props} ref={list} scrollEventThrottle={props.scrollEventThrottle ?? 16} />;
}

/**
 * In a browser the toolkit's list keeps no reading position, sends no drag events and needs many seconds
 * for a far jump, so an inverted list is our own.
 */
export function ConversationList<Item>({ layout: _, ...props }: ConversationListProps<Item>) {
  return props.inverted ? <BottomUpList {...props} /> : <TopDownList {...props} />;
}
