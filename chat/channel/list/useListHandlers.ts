import { useRef } from 'react';
import type { LayoutChangeEvent } from 'react-native';
import type { ConversationListHandle } from '../../../platform';
import { bumpOverlayLayoutRevision } from '../../root/overlay/overlayStore';
import { useStableCallback } from '../../root/useStableCallback';
import type { ListRef, MessageListSettings } from './types';
import type { usePaging } from './usePaging';

interface Params {
  list: ListRef;
  paging: ReturnType<typeof usePaging>;
}

/** What the inverted list calls as it is laid out and dragged. Each handler keeps its identity. */
export function useListHandlers(settings: MessageListSettings, { list, paging }: Params) {
  const { additionalFlatListProps: given } = settings;
  const listHeight = useRef<number>(undefined);
  const contentHeight = useRef(Number.POSITIVE_INFINITY);
  const isShort = () => (listHeight.current ?? 0) >= contentHeight.current;

  return {
    onContentSizeChange: useStableCallback((width: number, height: number) => {
      given?.onContentSizeChange?.(width, height);
      contentHeight.current = height;
      paging.pageIfShort(isShort);
    }),
    onLayout: useStableCallback((event: LayoutChangeEvent) => {
      const { height } = event.nativeEvent.layout;
      given?.onLayout?.(event);
      // A lifted message must land where its row now is.
      if (height !== listHeight.current) bumpOverlayLayoutRevision(height - (listHeight.current ?? height));
      listHeight.current = height;
      paging.pageIfShort(isShort);
    }),
    ref: useStableCallback((handle: ConversationListHandle | null) => {
      list.current = handle;
      settings.setFlatListRef?.(handle);
    }),
  };
}
