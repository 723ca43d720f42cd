import type { ViewToken } from 'react-native';
import type { MessagePaginator } from '../../../clients/chat';
import { useStableCallback } from '../../root/useStableCallback';
import type { MessageListItemWithNeighbours } from './rowRecords';
import type { MessageListSettings } from './types';
import type { useMessageList } from './useMessageList';
import { useMessageListLiveState } from './useMessageListLiveState';
import { useStickyHeaderDate } from './useStickyHeaderDate';
import { useUnreadNotificationVisibility } from './useUnreadNotificationVisibility';

/** All that follows from which rows are on screen. */
export function useVisibleRows(
  settings: MessageListSettings,
  paginator: MessagePaginator,
  { processedMessageList, viewabilityChangedCallback }: ReturnType<typeof useMessageList>,
) {
  const { hideStickyDateHeader, thread } = settings;
  const { userId } = settings.client;
  const trackLiveState = useMessageListLiveState({ ...settings, paginator, userId });
  const { stickyHeaderDate, updateStickyHeaderDate } = useStickyHeaderDate();
  const { updateUnreadNotification, ...notice } = useUnreadNotificationVisibility({ ...settings, userId });

  const onViewableItemsChanged = useStableCallback(
    ({ viewableItems }: { viewableItems: ViewToken<MessageListItemWithNeighbours>[] }) => {
      // Row 0 is the newest whichever way the list is drawn.
      viewabilityChangedCallback({ viewableItems });
      const viewableMessages = viewableItems.map(({ item }) => item.message);
      const topVisibleMessage = viewableMessages.at(-1);
      if (!topVisibleMessage) return;
      const isAtOldestMessage =
        !paginator.hasMoreTail && topVisibleMessage.id === processedMessageList.at(-1)?.id;
      if (!hideStickyDateHeader) updateStickyHeaderDate({ isAtOldestMessage, topVisibleMessage });
      if (!thread) updateUnreadNotification({ isAtOldestMessage, topVisibleMessage, viewableMessages });
      trackLiveState(viewableMessages);
    },
  );

  return { ...notice, onViewableItemsChanged, stickyHeaderDate };
}
