import type { ChatChannel, Message, MessagePaginator } from '../../clients/chat';

/** The chats with messages that came unseen. The list marks one read when its reader has gone through them. */
export const awaitingReader = new WeakSet<MessagePaginator>();

/** Whoever sees the newest message then sees all that is unread. */
export const isOnlyNewestUnread = (channel: ChatChannel) => channel.countUnread() <= 1;

/** `visible` runs from the newest. It goes by time, since a message that the app hides has no row to be seen. */
export function isOnScreen({ created_at }: Message, visible: Message[]) {
  const [newest] = visible;
  const oldest = visible.at(-1);
  return Boolean(newest && oldest && oldest.created_at <= created_at && created_at <= newest.created_at);
}
