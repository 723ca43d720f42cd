import { useEffect, useRef } from 'react';
import type { ChatChannel, ChatThread, Message, MessagePaginator } from '../../../clients/chat';
import { appState } from '../../../platform';
import { useStableCallback } from '../../root/useStableCallback';
import { isKeptUnread, type MarkRead } from '../useMarkRead';

interface Params {
  channel: ChatChannel;
  markRead: MarkRead;
  paginator: MessagePaginator;
  thread?: ChatThread;
  userId?: string;
}

/**
 * Tells the paginator whether the reader sees the newest message, and marks what arrives read once they do.
 * Returns the function that takes the visible messages.
 */
export function useMessageListLiveState({ channel, markRead, paginator, thread, userId }: Params) {
  const isNewestVisible = useRef(false);
  /** The paginator that got a message while the reader looked elsewhere. */
  const missedIn = useRef<MessagePaginator>(undefined);

  const publish = useStableCallback(() => {
    const isLive = appState.isActive() && isNewestVisible.current;
    paginator.setViewingLive(isLive);
    if (!isLive || missedIn.current !== paginator) return;
    missedIn.current = undefined;
    if (!isKeptUnread(channel)) markRead({ updateChannelUnreadState: false });
  });

  useEffect(() => {
    publish();
    const stopListening = appState.onChange(publish);
    return () => {
      stopListening();
      paginator.setViewingLive(false);
    };
  }, [paginator, publish]);

  useEffect(() => {
    if (thread || !userId) return;
    const { messagePaginator } = channel;
    const subscription = channel.on('message.new', ({ message }) => {
      if (message.parent_id && !message.show_in_channel) return;
      const isRead = messagePaginator.items?.at(-1)?.id === channel.state.read[userId]?.last_read_message_id;
      if (!messagePaginator.isViewingLive) missedIn.current = messagePaginator;
      else if (!isRead && !isKeptUnread(channel)) markRead();
    });
    // After a long absence the chat is loaded afresh, without an event for each message.
    const recovery = channel.getClient().on('connection.recovered', () => {
      if (channel.countUnread() > 0) missedIn.current = messagePaginator;
    });
    return () => {
      subscription.unsubscribe();
      recovery.unsubscribe();
    };
  }, [channel, markRead, thread, userId]);

  return useStableCallback((visibleMessages: Message[]) => {
    const newest = paginator.hasMoreHead ? undefined : paginator.items?.at(-1);
    isNewestVisible.current = visibleMessages.some(({ id }) => id === newest?.id);
    publish();
  });
}
