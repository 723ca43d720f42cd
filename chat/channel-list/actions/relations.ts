/*
 * Hooks through which components follow the mutes and blocks that the client holds.
 */
import { useCallback } from 'react';
import type { DravelChat, UserMute } from '../../../clients/chat';
import { useChatContext } from '../../root/contexts/ChatContext';
import { useStateStore } from '../../root/useStateStore';
import { useSyncClientEvents } from '../../ui/channel-state/useSyncClientEvents';

const MUTE_EVENTS = ['health.check', 'notification.channel_mutes_updated'] as const;

/**
 * The selectors stand outside the hooks, so that each render passes the same function.
 */
const selectMutedChannels = (client: DravelChat) => client.mutedChannels;
const selectMutedUsers = ({ mutedUsers }: { mutedUsers: UserMute[] }) => ({ mutedUsers });

export function useMutedChannels() {
  const { client } = useChatContext();
  return useSyncClientEvents({ client, selector: selectMutedChannels, stateChangeEventKeys: MUTE_EVENTS });
}

export const useMutedUsers = () =>
  useStateStore(useChatContext().client.mutedUsersStore, selectMutedUsers).mutedUsers;

export function useIsUserBlocked(userId = ''): boolean {
  // The selector is renewed only when the id changes, so renders for the same user pass the same
  // function on to the store hook.
  const select = useCallback(({ userIds }: { userIds: string[] }) => userIds.includes(userId), [userId]);
  return useStateStore(useChatContext().client.blockedUsers, select);
}
