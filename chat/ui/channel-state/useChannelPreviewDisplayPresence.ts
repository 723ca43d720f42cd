import { useCallback } from 'react';
import type { ChannelState, ChatChannel } from '../../../clients/chat';
import { useChatContext } from '../../root/contexts/ChatContext';
import { useStateStore } from '../../root/useStateStore';

/** Whether the channel has two members and the other one is online. */
export function useChannelPreviewDisplayPresence(channel?: ChatChannel) {
  const { userId } = useChatContext().client;
  // Presence reaches the members of each channel that it concerns, so no row listens to all of the client.
  const selector = useCallback(
    (state: ChannelState) => {
      const members = Object.values(state.members);
      const other = members.length === 2 ? members.find(({ user }) => user?.id !== userId) : undefined;
      return { online: !!other?.user?.online };
    },
    [userId],
  );
  return useStateStore(channel?.state, selector)?.online ?? false;
}
