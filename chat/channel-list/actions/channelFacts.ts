/*
 * Derives facts about a channel from its state, such as mutes, pins, counts, capabilities and
 * whether it is a direct chat. The hooks subscribe through selectors and accept an absent channel,
 * except `useChannelMuteActive`, which needs one. `getOtherUserInDirectChannel` is a plain
 * function that reads the state once, so its callers must bring about a new read themselves.
 */
import { useCallback } from 'react';
import type { ChannelState, ChatChannel, Member } from '../../../clients/chat';
import { useChatContext } from '../../root/contexts/ChatContext';
import { useUserMuteActive } from '../../root/state-hooks/mutedUsers';
import { useStateStore } from '../../root/useStateStore';

/**
 * One shared object, so that a channel without a mute status gives the same reference at every
 * render.
 */
export const DEFAULT_MUTE_STATUS: NonNullable<ChannelState['muteStatus']> = {
  createdAt: null,
  expiresAt: null,
  muted: false,
};

function useField<Field extends keyof ChannelState>(channel: ChatChannel | undefined, field: Field) {
  // Memoized by field, which keeps the selector the same between renders.
  const select = useCallback((state: ChannelState) => ({ value: state[field] }), [field]);
  return useStateStore(channel?.state, select)?.value;
}

export const useIsChannelMuted = (channel?: ChatChannel) =>
  useField(channel, 'muteStatus') ?? DEFAULT_MUTE_STATUS;

export const useChannelMembershipState = (channel?: ChatChannel) => useField(channel, 'membership');

export const useIsChannelPinned = (channel?: ChatChannel) => !!useChannelMembershipState(channel)?.pinned_at;

export const useChannelMemberCount = (channel?: ChatChannel) => useField(channel, 'memberCount');

export const useChannelOnlineMemberCount = (channel?: ChatChannel) => useField(channel, 'watcherCount');

export const useChannelOwnCapabilities = (channel?: ChatChannel) => useField(channel, 'ownCapabilities');

/**
 * False as well while the channel or its capabilities are absent.
 */
export const useCanEditChannel = (channel?: ChatChannel) =>
  useChannelOwnCapabilities(channel)?.includes('update-channel') ?? false;

export const useCanAddMembersToChannel = (channel?: ChatChannel) =>
  useChannelOwnCapabilities(channel)?.includes('update-channel-members') ?? false;

/** Whether there is exactly one member besides the own user, or was until they left a direct chat. */
export function useIsDirectChat(channel?: ChatChannel): boolean {
  const { userId } = useChatContext().client;
  // With the own user and ben, one other remains and the result is true; with a third member there
  // are two and it is false. A departed person settles it before anyone is counted.
  const select = useCallback(
    ({ data, members }: ChannelState) =>
      Boolean(data?.departed) ||
      Object.values(members).filter(({ user }) => user?.id !== userId).length === 1,
    [userId],
  );
  return useStateStore(channel?.state, select) ?? false;
}

export function useIsChannelMember(channel?: ChatChannel, userId?: string): boolean {
  // Without a `userId` the answer is false at once; otherwise a member whose user has no id would
  // match undefined.
  const select = useCallback(
    ({ members }: ChannelState) => !!userId && Object.values(members).some(({ user }) => user?.id === userId),
    [userId],
  );
  return useStateStore(channel?.state, select) ?? false;
}

/** Nothing unless the channel has exactly two members, or is a direct chat that the other has left. */
export function getOtherUserInDirectChannel(channel: ChatChannel): Member | undefined {
  // Has to be checked first: after the other has left, one member remains and the test for two
  // below would find nobody.
  const departed = channel.state.data?.departed;
  if (departed) return { user: departed, user_id: departed.id };
  const members = Object.values(channel.state.members);
  const { userId } = channel.getClient();
  // Stricter than `useIsDirectChat`, which counts the others alone: here the total must be two.
  return members.length === 2 ? members.find(({ user }) => user?.id !== userId) : undefined;
}

/** Whether the channel is muted or, in a direct chat, the other member is. */
export function useChannelMuteActive(channel: ChatChannel): boolean {
  const isDirectChat = useIsDirectChat(channel);
  const { muted } = useIsChannelMuted(channel);
  // Read anew at each render, and the hook is called for groups too, because hooks must run in the
  // same order every time. The last line leaves its result out for a group.
  const isOtherMuted = useUserMuteActive(getOtherUserInDirectChannel(channel)?.user);
  return muted || (isDirectChat && isOtherMuted);
}
