/*
 * Answers whether the own user has muted somebody, from the client's store of mutes, once for
 * plain code and once as a hook.
 */
import { useSyncExternalStore } from 'react';
import type { ChatUser, DravelChat, UserMute } from '../../../clients/chat';
import { useChatContext } from '../contexts/ChatContext';

/**
 * A mute counts only if the own user made it, and without a target the answer is false.
 */
export const isUserMuted = (mutes: readonly UserMute[], ownUserId?: string, targetId?: string) =>
  Boolean(targetId) && mutes.some(({ target, user }) => user.id === ownUserId && target.id === targetId);

export const isMutedByOwnUser = ({ mutedUsersStore, userId }: DravelChat, targetId?: string) =>
  isUserMuted(mutedUsersStore.getLatestValue().mutedUsers, userId, targetId);

/** Whether the own user has muted this one. */
export function useUserMuteActive(user?: Pick<ChatUser, 'id'> | null) {
  const { client } = useChatContext();
  // The snapshot is a boolean, so changes to other people's mutes cause no redraw.
  return useSyncExternalStore(
    (onChange) => client.mutedUsersStore.subscribe(onChange),
    () => isMutedByOwnUser(client, user?.id),
  );
}
