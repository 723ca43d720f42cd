import { useStateStore } from '../../chat';
import type { ChatChannel, ChatUser } from '../../clients/chat';

/** Of two people, and theirs for good. Every other chat is a group. */
export const isDirect = ({ id }: ChatChannel) => Boolean(id?.startsWith('!members-'));

/** The other one of a direct chat, also when they have left it. */
function otherPersonIn(channel: ChatChannel): ChatUser | undefined {
  const { data, members } = channel.state.getLatestValue();
  const { userId } = channel.getClient();
  return Object.values(members).find(({ user }) => user && user.id !== userId)?.user ?? data?.departed;
}

/** The other one of a direct chat, once they were removed from Vinto. Whoever comes back is a new person. */
export function lostPersonIn(channel: ChatChannel): ChatUser | undefined {
  const other = isDirect(channel) ? otherPersonIn(channel) : undefined;
  return other?.deactivated_at ? other : undefined;
}

export const useOtherPerson = (channel: ChatChannel) =>
  useStateStore(channel.state, () => otherPersonIn(channel));

export const useLostPerson = (channel: ChatChannel) =>
  useStateStore(channel.state, () => lostPersonIn(channel));
