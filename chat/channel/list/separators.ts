import { type Message, nsToDate, type UnreadSnapshot } from '../../../clients/chat';

export interface DateSeparatorParams {
  hideDateSeparators?: boolean;
  message?: Message;
  previousMessage?: Message;
}

/** In the phone's time zone. */
export const isSameDay = (one: Date, other?: Date) =>
  one.getDate() === other?.getDate() &&
  one.getMonth() === other.getMonth() &&
  one.getFullYear() === other.getFullYear();

export const dateOf = (message?: Message) => (message?.created_at ? nsToDate(message.created_at) : undefined);

/** The date to show above a message that is the first of its day. */
export function getDateSeparatorValue({ hideDateSeparators, message, previousMessage }: DateSeparatorParams) {
  const date = hideDateSeparators ? undefined : dateOf(message);
  return date && !isSameDay(date, dateOf(previousMessage)) ? date : undefined;
}

interface UnreadSeparatorParams {
  isOwn: boolean;
  message: Message;
  previousMessage?: Message;
}

/** The oldest loaded row never counts: what stands before it is not known. */
export function isFirstUnread(
  { firstUnreadMessageId, lastReadAt = 0, lastReadMessageId, unreadCount }: UnreadSnapshot,
  { isOwn, message, previousMessage }: UnreadSeparatorParams,
): boolean {
  if (!previousMessage) return false;
  if (firstUnreadMessageId) return message.id === firstUnreadMessageId;
  const crossesLastRead = previousMessage.created_at <= lastReadAt && message.created_at > lastReadAt;
  return unreadCount > 0 && crossesLastRead && (!isOwn || previousMessage.id === lastReadMessageId);
}
