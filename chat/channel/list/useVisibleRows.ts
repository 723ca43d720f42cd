import type { Message, MessagePaginator } from '../../../clients/chat';
import { useStableCallback } from '../../root/useStableCallback';
import type { ShownList } from '../reading/ReadTracker';
import type { MessageListSettings } from './types';
import type { useMessageList } from './useMessageList';
import { useStickyHeaderDate } from './useStickyHeaderDate';
import { useUnreadNotificationVisibility } from './useUnreadNotificationVisibility';

interface Params extends ReturnType<typeof useMessageList> {
  isFlashList: boolean;
  paginator: MessagePaginator;
  /** Whether the rows go down to the newest message. */
  reachesHead: boolean;
  shownList: ShownList;
}

/** All that follows from which rows are on screen. */
export function useVisibleRows(
  settings: MessageListSettings,
  {
    isFlashList,
    paginator,
    processedMessageList,
    reachesHead,
    shownList,
    viewabilityChangedCallback,
  }: Params,
) {
  const { thread } = settings;
  const { userId } = settings.client;
  const { stickyHeaderDate, updateStickyHeaderDate } = useStickyHeaderDate();
  const { updateUnreadNotification, ...notice } = useUnreadNotificationVisibility({
    ...settings,
    shownList,
    userId,
  });

  const noteVisibleRows = useStableCallback(
    (viewableItems: { index: number | null; message: Message }[], doAllRowsFit?: boolean) => {
      viewabilityChangedCallback({ inverted: !isFlashList, viewableItems });
      const viewableMessages = viewableItems.map(({ message }) => message);
      // What follows takes them newest first.
      if (isFlashList) viewableMessages.reverse();
      const topVisibleMessage = viewableMessages.at(-1);
      if (!topVisibleMessage) return;
      const isAtOldestMessage =
        !paginator.hasMoreTail &&
        (doAllRowsFit || topVisibleMessage.id === processedMessageList.at(isFlashList ? 0 : -1)?.id);
      updateStickyHeaderDate({ isAtOldestMessage, topVisibleMessage });
      if (!thread) updateUnreadNotification({ isAtOldestMessage, topVisibleMessage, viewableMessages });
      // Of the rows and not of the paginator, which is ahead of them while live streaming.
      const newest = processedMessageList.at(isFlashList ? -1 : 0);
      const showsNewest = reachesHead && viewableMessages[0]?.id === newest?.id;
      shownList.see({ messages: viewableMessages, showsNewest });
    },
  );

  return { ...notice, noteVisibleRows, stickyHeaderDate };
}
