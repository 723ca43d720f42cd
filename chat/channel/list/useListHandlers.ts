import { useRef } from 'react';
import type { LayoutChangeEvent } from 'react-native';
import type { ConversationListHandle } from '../../../platform';
import { bumpOverlayLayoutRevision } from '../../root/overlay/overlayStore';
import { useStableCallback } from '../../root/useStableCallback';
import type { ScrollStore } from './FloatingDate';
import type { ListRef, MessageListSettings } from './types';
import type { ScrollEvent, usePaging } from './usePaging';

interface Params {
  list: ListRef;
  noteOffset: (offset: number) => void;
  onDragBegin: () => void;
  paging: ReturnType<typeof usePaging>;
  scroll: ScrollStore;
}

/** What the list calls as it is laid out, scrolled and touched. Each handler keeps its identity. */
export function useListHandlers(
  settings: MessageListSettings,
  { list, noteOffset, onDragBegin, paging, scroll }: Params,
) {
  const { additionalFlatListProps: given, attachmentPickerStore } = settings;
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
    onMomentumScrollEnd: paging.pageOnDrag,
    onScroll: useStableCallback((event: ScrollEvent) => {
      const offset = event.nativeEvent.contentOffset.y;
      noteOffset(offset);
      scroll.next({ offset });
      paging.pageOnScroll(event);
      settings.onListScroll?.(event);
    }),
    onScrollBeginDrag: useStableCallback((event: ScrollEvent) => {
      onDragBegin();
      paging.pageOnDrag(event);
    }),
    onScrollEndDrag: paging.pageOnDrag,
    onTouchEnd: useStableCallback(() => {
      if (!attachmentPickerStore.state.getLatestValue().selectedPicker) return;
      attachmentPickerStore.setSelectedPicker(undefined);
      settings.closePicker();
    }),
    ref: useStableCallback((handle: ConversationListHandle | null) => {
      list.current = handle;
      settings.setFlatListRef?.(handle);
    }),
  };
}
