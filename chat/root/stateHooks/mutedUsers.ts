/*
 * Tells whether the client's own user has muted somebody, as a plain check or as a hook that
 * follows the client's store of mutes.
 */
import { useSyncExternalStore } from 'react';
import type { ChatUser, DravelChat } from '../../../clients/chat';
import { useChatContext } from '../contexts/ChatContext';

export const isUserMuted = (client: DravelChat, userId?: string) =>
  client.mutedUsersStore
    .getLatestValue()
    .mutedUsers.some(({ target, user }) => user.id === client.userId && target.id === userId);

/** Whether the own user has muted this one. */
export function useUserMuteActive(user?: Pick<ChatUser, 'id'> | null) {
  const { client } = useChatContext();
  // The snapshot is a boolean, so a change to somebody else's mute causes no redraw.
  return useSyncExternalStore(
    (onChange) => client.mutedUsersStore.subscribe(onChange),
    () => isUserMuted(client, user?.id),
  );
}
