import { useCallback } from 'react';
import type { ChannelState, ChatChannel } from '../../clients/chat';
import { useChatContext } from '../root/contexts/ChatContext';
import { useStateStore } from '../root/useStateStore';

/** The live count of the user's unread messages; nothing without a channel. */
export function useOwnUnreadCount(channel?: ChatChannel): number | undefined {
  const { userId = '' } = useChatContext().client;
  const selectCount = useCallback(({ read }: ChannelState) => read[userId]?.unread_messages ?? 0, [userId]);
  return useStateStore(channel?.state, selectCount);
}
