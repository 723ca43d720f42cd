import { useEffect, useRef, useState } from 'react';
import type { ChatChannel, Message } from '../../../clients/chat';
import type { AttachmentPickerStore } from '../../root/AttachmentPickerStore';
import { readerPresence } from '../../root/readerPresence';
import { useStableCallback } from '../../root/useStableCallback';
import type { ShownList } from '../reading/ReadTracker';
import { isOnScreen } from '../reading/reading';
import type { TopOfScreen } from './useStickyHeaderDate';

interface Params {
  attachmentPickerStore: AttachmentPickerStore;
  channel: ChatChannel;
  /** The user may send read events here. */
  readEvents: boolean;
  shownList: ShownList;
  userId?: string;
}

interface Screen extends TopOfScreen {
  viewableMessages: Message[];
}

function hasUnreadAbove({ channel, userId }: Params, { topVisibleMessage, viewableMessages }: Screen) {
  const {
    firstUnreadMessageId,
    lastReadAt = 0,
    lastReadMessageId,
    unreadCount,
  } = channel.messagePaginator.unreadStateSnapshot.getLatestValue();
  if (!topVisibleMessage || viewableMessages.some(({ id }) => id === lastReadMessageId)) return false;
  const isFilledByOwnMessage = viewableMessages.length === 1 && topVisibleMessage.user?.id === userId;
  if (isFilledByOwnMessage && channel.countUnread() === 0) return false;
  return (
    Boolean(firstUnreadMessageId || lastReadMessageId || unreadCount) &&
    topVisibleMessage.created_at > lastReadAt
  );
}

/** Gives the test of whether the reader has gone from the first unread message down to the newest. */
function useHasReadThrough({ messagePaginator: paginator }: ChatChannel) {
  const progress = useRef<{ fromId: string; isThrough: boolean }>(undefined);
  return ({ viewableMessages }: Screen) => {
    const { lastReadAt = 0, unreadCount } = paginator.unreadStateSnapshot.getLatestValue();
    const first = unreadCount > 0 ? paginator.getFirstUnread(lastReadAt) : undefined;
    if (!first) return false;
    // Nobody reads what passes under a call, or on a device that was left alone.
    const seen = readerPresence.isThere() ? viewableMessages : [];
    if (progress.current?.fromId !== first.id) {
      if (!isOnScreen(first, seen)) return false;
      progress.current = { fromId: first.id, isThrough: false };
    }
    progress.current.isThrough ||= seen[0]?.id === paginator.latestMessage?.id;
    return progress.current.isThrough;
  };
}

/** The notice is open while the place where reading stopped lies above the screen, until all after it is read. */
export function useUnreadNotificationVisibility(params: Params) {
  const { attachmentPickerStore, channel, readEvents, shownList } = params;
  const [isUnreadNotificationOpen, setOpen] = useState(false);
  const lastScreen = useRef<Screen>(undefined);
  const hasReadThrough = useHasReadThrough(channel);
  /** The place to which the notice led that the reader closed. */
  const closedAt = useRef<number>(undefined);
  const placeOf = () => channel.messagePaginator.unreadStateSnapshot.getLatestValue().lastReadAt ?? 0;

  const updateUnreadNotification = useStableCallback((screen: Screen) => {
    lastScreen.current = screen;
    // The same messages can be marked unread again.
    if (closedAt.current !== placeOf()) closedAt.current = undefined;
    const tracksReading = readEvents || Boolean(channel.config?.readEvents?.localUnreadCountEnabled);
    const isPickingImages = attachmentPickerStore.state.getLatestValue().selectedPicker === 'images';
    const isNeedless = hasReadThrough(screen) || screen.isAtOldestMessage || closedAt.current !== undefined;
    setOpen(tracksReading && !isPickingImages && !isNeedless && hasUnreadAbove(params, screen));
  });

  // The place where reading stopped also moves, and the reader comes back, while the rows stand still.
  useEffect(() => {
    const update = () => {
      if (lastScreen.current) updateUnreadNotification(lastScreen.current);
    };
    const undos = [
      channel.messagePaginator.unreadStateSnapshot.subscribe(update),
      readerPresence.onChange(update),
    ];
    return () => {
      for (const undo of undos) undo();
    };
  }, [channel, updateUnreadNotification]);

  const onUnreadNotificationClose = useStableCallback(async () => {
    closedAt.current = placeOf();
    shownList.report({ type: 'dismissed' });
    setOpen(false);
  });

  return { isUnreadNotificationOpen, onUnreadNotificationClose, updateUnreadNotification };
}
