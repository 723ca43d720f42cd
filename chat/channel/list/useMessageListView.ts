import { useRef } from 'react';
import type { ViewToken } from 'react-native';
import type { ConversationListHandle } from '../../../platform';
import { useIncomingMessageAnnouncements } from '../../root/accessibility/useIncomingMessageAnnouncements';
import { useStableCallback } from '../../root/useStableCallback';
import { type MessageListItemWithNeighbours, useRowRecords } from './rowRecords';
import type { MessageListSettings } from './types';
import { useFocusScroll } from './useFocusScroll';
import { useListHandlers } from './useListHandlers';
import { useListItemContextValue } from './useListItemContextValue';
import { useListState } from './useListState';
import type { ScrollEvent } from './usePaging';

/** Adds to the list's state what only the inverted list needs. */
export function useMessageListView(settings: MessageListSettings) {
  const { additionalFlatListProps: given, channel, client, thread } = settings;
  const list = useRef<ConversationListHandle>(null);

  useIncomingMessageAnnouncements({ activeThreadId: thread?.id, channel, ownUserId: client.userId });
  const state = useListState(settings, {
    given,
    // By then the phone's list has taken the new rows.
    scrollToNewest: (animated) => setTimeout(() => list.current?.scrollToOffset({ animated, offset: 0 })),
  });
  const { messages, paginator, paging } = state;
  const focus = useFocusScroll(list, paginator, messages);
  const handlers = useListHandlers(settings, { list, paging });
  const onScrollBeginDrag = useStableCallback((event: ScrollEvent) => {
    focus.stopRetrying();
    state.handlers.onScrollBeginDrag(event);
  });
  const onViewableItemsChanged = useStableCallback(
    ({ viewableItems }: { viewableItems: ViewToken<MessageListItemWithNeighbours>[] }) =>
      state.noteVisibleRows(viewableItems.map(({ index, item }) => ({ index, message: item.message }))),
  );

  return {
    itemContext: useListItemContextValue(settings, {
      goToMessage: focus.goToMessage,
      setNativeScrollability: useStableCallback((scrollEnabled: boolean) =>
        list.current?.setNativeProps({ scrollEnabled }),
      ),
    }),
    rows: {
      ...state.accessibility,
      ...state.handlers,
      ...handlers,
      data: useRowRecords(messages),
      followsNewRows: state.followsNewRows,
      loadingMore: paging.loadingMore,
      loadingMoreRecent: paging.loadingMoreRecent,
      onScrollBeginDrag,
      onScrollToIndexFailed: focus.onScrollToIndexFailed,
      onViewableItemsChanged,
    },
    state,
  };
}
