import { useRef, useState } from 'react';
import { StateStore } from '../../../clients/chat';
import type { ConversationListHandle } from '../../../platform';
import { useIncomingMessageAnnouncements } from '../../root/accessibility/useIncomingMessageAnnouncements';
import { useOwnUnreadCount } from '../useOwnUnreadCount';
import { useRowRecords } from './rowRecords';
import type { MessageListSettings } from './types';
import { useFocusScroll } from './useFocusScroll';
import { useIsAwaitingWatch } from './useIsAwaitingWatch';
import { useIsSeekingFirstUnread } from './useIsSeekingFirstUnread';
import { useListHandlers } from './useListHandlers';
import { useListItemContextValue } from './useListItemContextValue';
import { useMessageList } from './useMessageList';
import { useNewestEnd } from './useNewestEnd';
import { usePaging } from './usePaging';
import { useScrollToBottomAccessibilityAction } from './useScrollToBottomAccessibilityAction';
import { useVisibleRows } from './useVisibleRows';

/** Joins the list's concerns, each a hook of its own, into what its views draw. */
export function useMessageListView(settings: MessageListSettings) {
  const { additionalFlatListProps: given, channel, client, isLiveStreaming, thread } = settings;
  const paginator = (thread ?? channel).messagePaginator;
  const list = useRef<ConversationListHandle>(null);
  const [scroll] = useState(() => new StateStore({ offset: 0 }));

  useIncomingMessageAnnouncements({ activeThreadId: thread?.id, channel, ownUserId: client.userId });
  const messages = useMessageList({ isLiveStreaming, paginator });
  const data = useRowRecords(messages.processedMessageList);
  const paging = usePaging(paginator, Boolean(messages.maxLoadedItems));
  const isSeekingFirstUnread = useIsSeekingFirstUnread(paginator);
  const isAwaitingWatch = useIsAwaitingWatch(paginator);
  const focus = useFocusScroll(list, paginator, messages.processedMessageList);
  const visible = useVisibleRows(settings, paginator, messages);
  const newestEnd = useNewestEnd(settings, { list, messages: messages.rawMessageList, paginator });
  const handlers = useListHandlers(settings, {
    list,
    noteOffset: newestEnd.noteOffset,
    onDragBegin: focus.stopRetrying,
    paging,
    scroll,
  });
  const accessibility = useScrollToBottomAccessibilityAction({
    accessibilityActions: given?.accessibilityActions,
    onAccessibilityAction: given?.onAccessibilityAction,
    onScrollToBottom: newestEnd.scrollToBottom,
    unreadCount: useOwnUnreadCount(newestEnd.isButtonShown && !thread ? channel : undefined),
    visible: newestEnd.isButtonShown,
  });

  return {
    companions: {
      onCloseUnreadNotice:
        visible.isUnreadNotificationOpen && data.length > 0 ? visible.onUnreadNotificationClose : undefined,
      onScrollToBottom: newestEnd.isButtonShown ? newestEnd.scrollToBottom : undefined,
      scroll,
      stickyDate: data.length > 0 ? visible.stickyHeaderDate : undefined,
    },
    itemContext: useListItemContextValue(settings, list, focus.goToMessage),
    loading: isSeekingFirstUnread || ((paging.loading || isAwaitingWatch) && !channel.isProvisional),
    rows: {
      ...accessibility,
      ...handlers,
      data,
      followsNewRows: newestEnd.followsNewRows,
      loadingMore: paging.loadingMore,
      loadingMoreRecent: paging.loadingMoreRecent,
      onScrollToIndexFailed: focus.onScrollToIndexFailed,
      onViewableItemsChanged: visible.onViewableItemsChanged,
    },
  };
}
