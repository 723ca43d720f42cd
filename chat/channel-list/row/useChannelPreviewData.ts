/*
 * Follows the state of a channel and returns the few values that its row shows. The marks and the
 * unread count come from the channel's own state, the last message from its message paginator.
 */
import { useCallback, useEffect } from 'react';
import type { ChannelState, ChatChannel, DravelChat, Message } from '../../../clients/chat';
import { useStateStore } from '../../root/useStateStore';

export interface ChannelPreviewData {
  lastMessage?: Message;
  muted: boolean;
  pinned: boolean;
  /** 0 in a muted channel. */
  unread: number;
}

const selectLatest = ({ latestMessage }: { latestMessage: Message | null }) => ({
  lastMessage: latestMessage ?? undefined,
});

export function useChannelPreviewData(channel: ChatChannel, { userId }: DravelChat): ChannelPreviewData {
  // Keeps the same selector between draws until the user changes, as `selectLatest` does by
  // standing outside the hook. The count is 0 without a user or a read entry.
  const selectMarks = useCallback(
    ({ membership, muteStatus, read }: ChannelState) => ({
      muted: !!muteStatus?.muted,
      pinned: !!membership?.pinned_at,
      unread: userId && !muteStatus?.muted ? (read[userId]?.unread_messages ?? 0) : 0,
    }),
    [userId],
  );
  const marks = useStateStore(channel.state, selectMarks);
  const { lastMessage } = useStateStore(channel.messagePaginator.aggregateState, selectLatest);

  // A draft that was saved on another phone shows in the row too.
  const { messageComposer } = channel;
  // The effect passes on what registering returns, so React can undo it when the row goes away or
  // gets another composer.
  useEffect(() => messageComposer.registerDraftEventSubscriptions(), [messageComposer]);

  return { ...marks, lastMessage };
}
