import { useMemo } from 'react';
import { arePicksEqual, type ChannelState, type ChatChannel, type Member } from '../../../clients/chat';
import { useStateStore } from '../../root/useStateStore';

const selectName = (state: ChannelState) => ({ name: state.data?.custom?.name });
const selectImage = (state: ChannelState) => ({ image: state.data?.custom?.image });
const selectShownCount = (state: ChannelState) => ({ count: state.activeMemberCount ?? state.memberCount });

export const useChannelName = (channel?: ChatChannel) => useStateStore(channel?.state, selectName)?.name;

const selectDeparted = (state: ChannelState) => ({ user: state.data?.departed });

/** A direct chat stays that with this person, who has left it. */
export const useDepartedUser = (channel?: ChatChannel) => useStateStore(channel?.state, selectDeparted)?.user;

export const useChannelImage = (channel?: ChatChannel) => useStateStore(channel?.state, selectImage)?.image;

/** The number of members who are still in the circle, where the service tells it. */
export const useDisplayedChannelMemberCount = (channel: ChatChannel) =>
  useStateStore(channel.state, selectShownCount).count;

function createMembersSelector(pick?: (member: Member) => object) {
  let kept: { members: ChannelState['members']; picks: object[] } | undefined;
  return ({ members }: ChannelState) => {
    if (!pick || members === kept?.members) return { members };
    const picks = Object.values(members).map(pick);
    const isSame = (before: object[]) =>
      before.length === picks.length && picks.every((picked, index) => arePicksEqual(picked, before[index]));
    if (!kept || !isSame(kept.picks)) kept = { members, picks };
    return { members: kept.members };
  };
}

/** With `pick`, which must keep its identity, the map is renewed only when a picked field of a member changed. */
export function useChannelMembersState(channel?: ChatChannel, pick?: (member: Member) => object) {
  const selector = useMemo(() => createMembersSelector(pick), [pick]);
  return useStateStore(channel?.state, selector)?.members;
}
