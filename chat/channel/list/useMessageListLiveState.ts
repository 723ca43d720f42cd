import { useEffect, useRef } from 'react';
import type { ChatChannel, ChatThread, Message, MessagePaginator } from '../../../clients/chat';
import { onReaderActivity } from '../../root/readerActivity';
import { readerPresence } from '../../root/readerPresence';
import { useStableCallback } from '../../root/useStableCallback';
import { awaitingReader, isOnlyNewestUnread, isOnScreen } from '../unseen';
import { isKeptUnread, type MarkRead } from '../useMarkRead';

/** As long as a fling, or the way down to a message that was just sent. */
const ACTIVITY_LASTS_MS = 3000;

interface Params {
  channel: ChatChannel;
  markRead: MarkRead;
  paginator: MessagePaginator;
  thread?: ChatThread;
  userId?: string;
}

/**
 * Tells the paginator whether the reader sees the newest message. What arrives is read once both its beginning and its
 * end have been on screen, or once somebody who sees its end does something: until then the device may lie unused.
 * Returns the function that takes the visible messages, and whether the newest is there.
 */
export function useMessageListLiveState({ channel, markRead, paginator, thread, userId }: Params) {
  const screen = useRef({ messages: [] as Message[], showsNewest: false });
  /** The first unread message, once it has been on screen. */
  const seenStartId = useRef<string>(undefined);
  /** The newest message came while the one before it was seen. Seeing it too ends what was left unread further up. */
  const cameLive = useRef(false);
  const lastActivity = useRef(Number.NEGATIVE_INFINITY);

  const isInUse = () => Date.now() - lastActivity.current < ACTIVITY_LASTS_MS;

  function hasSeenStart() {
    if (channel.countUnread() === 0) return true;
    const first = paginator.getFirstUnread();
    if (first && isOnScreen(first, screen.current.messages)) seenStartId.current = first.id;
    return first !== undefined && first.id === seenStartId.current;
  }

  /** While live streaming, messages are known a frame before they are drawn. */
  function isStartToCome() {
    const first = paginator.getFirstUnread();
    const [newestShown] = screen.current.messages;
    return first && newestShown && first.created_at > newestShown.created_at;
  }

  const publish = useStableCallback(() => {
    const isLive = readerPresence.isThere() && screen.current.showsNewest;
    paginator.setViewingLive(isLive);
    if (!readerPresence.isThere() || !awaitingReader.has(paginator) || isKeptUnread(channel)) return;
    const { unreadCount } = paginator.unreadStateSnapshot.getLatestValue();
    const isStartSeen = hasSeenStart();
    if (!isLive || (!isStartSeen && isStartToCome())) return;
    // They rushed past, as on a device that wakes: the separator and the notice lead back to them.
    if (!isStartSeen && unreadCount !== channel.countUnread()) paginator.seedUnreadSnapshot();
    if (!isStartSeen && !isInUse()) return;
    awaitingReader.delete(paginator);
    markRead({ updateChannelUnreadState: isStartSeen && (cameLive.current || unreadCount === 0) });
  });

  useEffect(() => {
    publish();
    const stopListening = readerPresence.onChange(publish);
    const stopFollowing = onReaderActivity(paginator, () => {
      lastActivity.current = Date.now();
      publish();
    });
    return () => {
      stopListening();
      stopFollowing();
      paginator.setViewingLive(false);
    };
  }, [paginator, publish]);

  useEffect(() => {
    if (thread || !userId) return;
    const { messagePaginator } = channel;
    const subscription = channel.on('message.new', ({ message }) => {
      if (message.parent_id && !message.show_in_channel) return;
      const isOthers = message.user?.id !== userId;
      cameLive.current = messagePaginator.isViewingLive && isOthers && isOnlyNewestUnread(channel);
      // Only its row tells whether it is seen: the list does not follow for a reader who is a little further up.
      awaitingReader.add(messagePaginator);
    });
    // After a long absence the chat is loaded afresh, without an event for each message.
    const recovery = channel.getClient().on('connection.recovered', () => {
      if (channel.countUnread() === 0) return;
      cameLive.current = false;
      awaitingReader.add(messagePaginator);
      publish();
    });
    return () => {
      subscription.unsubscribe();
      recovery.unsubscribe();
    };
  }, [channel, publish, thread, userId]);

  return useStableCallback((messages: Message[], showsNewest: boolean) => {
    screen.current = { messages, showsNewest };
    publish();
  });
}
