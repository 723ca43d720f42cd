import { type ChatChannel, type MessagePaginator, nowNs } from '../../clients/chat';
import { useStableCallback } from '../root/useStableCallback';

export interface MarkReadOptions {
  /** With false the list goes on showing which messages were unread. */
  updateChannelUnreadState?: boolean;
}

export type MarkRead = (options?: MarkReadOptions) => void;

function resetUnreadSnapshot({ latestMessage, latestMessageAt, unreadStateSnapshot }: MessagePaginator) {
  unreadStateSnapshot.next({
    firstUnreadMessageId: null,
    lastReadAt: latestMessageAt ?? nowNs(),
    lastReadMessageId: latestMessage?.id ?? unreadStateSnapshot.getLatestValue().lastReadMessageId,
    unreadCount: 0,
  });
}

export function markChannelRead(
  channel: ChatChannel,
  { updateChannelUnreadState = true }: MarkReadOptions = {},
) {
  if (channel.pendingDisposal) return;
  const readEvents = channel.config?.readEvents;
  if (readEvents?.enabled) channel.getClient().messageDeliveryReporter.throttledMarkRead(channel);
  else if (readEvents?.localUnreadCountEnabled) channel.markReadLocally();
  else return;
  if (updateChannelUnreadState) resetUnreadSnapshot(channel.messagePaginator);
}

export function useMarkRead(channel?: ChatChannel): MarkRead {
  return useStableCallback((options?: MarkReadOptions) => {
    if (channel) markChannelRead(channel, options);
  });
}
