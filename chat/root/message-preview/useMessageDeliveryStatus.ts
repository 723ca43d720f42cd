/*
 * Tells how far the user's own message got by comparing its creation time with the channel's
 * latest receipts from others. The hook first settles whether the message counts at all, then
 * selects a plain string from the receipt store.
 */
import { useCallback } from 'react';
import type { ChatChannel, Message, ReceiptsSnapshot, TimestampNS } from '../../../clients/chat';
import { useChatContext } from '../contexts/ChatContext';
import { useStateStore } from '../useStateStore';

export const MessageDeliveryStatus = {
  NOT_SENT_BY_CURRENT_USER: 'not_sent_by_current_user',
  DELIVERED: 'delivered',
  READ: 'read',
  SENT: 'sent',
} as const;
export type MessageDeliveryStatus = (typeof MessageDeliveryStatus)[keyof typeof MessageDeliveryStatus];

interface Options {
  channel: ChatChannel;
  isReadEventsEnabled?: boolean;
  lastMessage?: Partial<Pick<Message, 'created_at' | 'user'>> | null;
}

/**
 * A receipt stands for everything up to and including its time: one at 200 covers messages from
 * 150 and 200, but not from 201.
 */
export const covers = (receipt: { timestamp: TimestampNS } | undefined, createdAt: TimestampNS) =>
  receipt && Number.isFinite(createdAt) && createdAt <= receipt.timestamp;

/** How far the user's own message got. The view redraws only when that changes, not at every receipt. */
export function useMessageDeliveryStatus({ channel, isReadEventsEnabled = true, lastMessage }: Options): {
  status: MessageDeliveryStatus | undefined;
} {
  const ownId = useChatContext().client.user?.id;
  // `ownId` is tested first because, with no user connected, a message without a user would
  // otherwise match as undefined on both sides.
  const sentAt = ownId && lastMessage?.user?.id === ownId ? lastMessage.created_at : undefined;

  const select = useCallback(
    (receipts: ReceiptsSnapshot) => {
      if (!isReadEventsEnabled) return MessageDeliveryStatus.NOT_SENT_BY_CURRENT_USER;
      if (sentAt === undefined) return undefined;
      // Read is asked before delivered, since a message can be covered by both receipts and the
      // further stage must win.
      if (covers(receipts.lastReadRefByOthers, sentAt)) return MessageDeliveryStatus.READ;
      if (covers(receipts.lastDeliveredRefByOthers, sentAt)) return MessageDeliveryStatus.DELIVERED;
      return MessageDeliveryStatus.SENT;
    },
    [isReadEventsEnabled, sentAt],
  );
  return { status: useStateStore(channel.messageReceiptsTracker.snapshotStore, select) };
}
