import { useState } from 'react';
import type { AccessibilityProps } from 'react-native';
import { type MessagePaginatorState, StateStore } from '../../../clients/chat';
import { useStableCallback } from '../../root/useStableCallback';
import { useStateStore } from '../../root/useStateStore';
import { useRAFCoalescedValue } from '../../root/view-hooks/useRAFCoalescedValue';
import { useShownList } from '../reading/useShownList';
import { useOwnUnreadCount } from '../useOwnUnreadCount';
import type { MessageListSettings } from './types';
import { useIsAwaitingWatch } from './useIsAwaitingWatch';
import { useIsSeekingFirstUnread } from './useIsSeekingFirstUnread';
import { useMessageList } from './useMessageList';
import { useNewestEnd } from './useNewestEnd';
import { distancesOf, type ScrollEvent, usePaging } from './usePaging';
import { useScrollToBottomAccessibilityAction } from './useScrollToBottomAccessibilityAction';
import { useVisibleRows } from './useVisibleRows';

const selectIsAtHead = ({ hasMoreHead }: MessagePaginatorState) => !hasMoreHead;

interface ListForm {
  /** The caller's further settings of the scrolling list. */
  given?: Pick<AccessibilityProps, 'accessibilityActions' | 'onAccessibilityAction'>;
  /** The rows run oldest first, and offsets count from the older end. */
  isFlashList?: boolean;
  /** Scrolling asks for no page meanwhile, for a list that one would throw off its aim. */
  isJumping?: () => boolean;
  scrollToNewest: (animated: boolean) => void;
}

/** Joins the concerns that both forms of the message list have, each a hook of its own. */
export function useListState(settings: MessageListSettings, form: ListForm) {
  const { attachmentPickerStore, channel, isLiveStreaming = false, thread } = settings;
  const { given, isFlashList = false, isJumping, scrollToNewest } = form;
  const paginator = (thread ?? channel).messagePaginator;
  const [scroll] = useState(() => new StateStore({ offset: 0 }));

  const data = useMessageList({ isFlashList, isLiveStreaming, paginator });
  // While live streaming, rows are drawn a frame after their messages have come.
  const drawn = useRAFCoalescedValue(data.rawMessageList, isLiveStreaming);
  const reachesHead = useRAFCoalescedValue(useStateStore(paginator.state, selectIsAtHead), isLiveStreaming);
  const paging = usePaging(paginator, { isBounded: Boolean(data.maxLoadedItems), isFlashList });
  const isSeekingFirstUnread = useIsSeekingFirstUnread(paginator);
  const isAwaitingWatch = useIsAwaitingWatch(paginator);
  const shownList = useShownList(settings);
  const visible = useVisibleRows(settings, { ...data, isFlashList, paginator, reachesHead, shownList });
  const newestEnd = useNewestEnd(settings, {
    messages: drawn,
    paginator,
    reachesHead,
    shownList,
    scrollToNewest,
  });
  const accessibility = useScrollToBottomAccessibilityAction({
    accessibilityActions: given?.accessibilityActions,
    onAccessibilityAction: given?.onAccessibilityAction,
    onScrollToBottom: newestEnd.scrollToBottom,
    unreadCount: useOwnUnreadCount(newestEnd.isButtonShown && !thread ? channel : undefined),
    visible: newestEnd.isButtonShown,
  });

  const onScroll = useStableCallback((event: ScrollEvent) => {
    const offset = distancesOf(event, isFlashList).toNewest;
    newestEnd.noteOffset(offset);
    scroll.next({ offset });
    if (!isJumping?.()) paging.pageOnScroll(event);
    settings.onListScroll?.(event);
  });

  const onTouchEnd = useStableCallback(() => {
    if (!attachmentPickerStore.state.getLatestValue().selectedPicker) return;
    attachmentPickerStore.setSelectedPicker(undefined);
    settings.closePicker();
  });

  const hasRows = data.processedMessageList.length > 0;
  return {
    accessibility,
    companions: {
      isButtonShown: newestEnd.isButtonShown,
      isFlashList,
      onCloseUnreadNotice:
        visible.isUnreadNotificationOpen && hasRows ? visible.onUnreadNotificationClose : undefined,
      onScrollToBottom: newestEnd.scrollToBottom,
      scroll,
      stickyDate: hasRows && !settings.hideStickyDateHeader ? visible.stickyHeaderDate : undefined,
    },
    followsNewRows: newestEnd.followsNewRows,
    handlers: {
      onMomentumScrollEnd: paging.pageOnDrag,
      onScroll,
      onScrollBeginDrag: paging.pageOnDrag,
      onScrollEndDrag: paging.pageOnDrag,
      onTouchEnd,
    },
    loading: isSeekingFirstUnread || ((paging.loading || isAwaitingWatch) && !channel.isProvisional),
    /** In the order of the rows. */
    messages: data.processedMessageList,
    noteVisibleRows: visible.noteVisibleRows,
    paginator,
    paging,
  };
}

export type ListState = ReturnType<typeof useListState>;
