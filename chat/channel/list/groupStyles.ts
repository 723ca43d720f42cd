import { isEditedMessage, type Message, nsToMs } from '../../../clients/chat';

/** The place of a message in a run of messages by one sender. */
export type MessageGroupStyle = 'bottom' | 'middle' | 'single' | 'top';

export interface GroupStyleParams {
  /** The day separator above the message. */
  dateSeparatorDate?: Date;
  maxTimeBetweenGroupedMessages?: number;
  message: Message;
  nextMessage?: Message;
  /** The day that the next message begins, whether or not separators are shown. */
  nextMessageDateSeparatorDate?: Date;
  previousMessage?: Message;
}

function canShareRun(message: Message, neighbour?: Message): neighbour is Message {
  if (!neighbour || neighbour.type === 'system' || neighbour.type === 'error') return false;
  return message.user?.id !== undefined && message.user.id === neighbour.user?.id;
}

function startsRun({ dateSeparatorDate, message, previousMessage }: GroupStyleParams) {
  if (!canShareRun(message, previousMessage)) return true;
  return Boolean(dateSeparatorDate) || isEditedMessage(previousMessage);
}

function endsRun(params: GroupStyleParams) {
  const { maxTimeBetweenGroupedMessages = Number.POSITIVE_INFINITY, message, nextMessage } = params;
  if (!canShareRun(message, nextMessage)) return true;
  const isLongPause = nsToMs(nextMessage.created_at - message.created_at) > maxTimeBetweenGroupedMessages;
  return Boolean(params.nextMessageDateSeparatorDate) || isLongPause || isEditedMessage(message);
}

/** The default grouping rule. */
export function getGroupStyle(params: GroupStyleParams): MessageGroupStyle[] {
  const ends = endsRun(params);
  if (startsRun(params)) return [ends ? 'single' : 'top'];
  if (params.message.type === 'error') return ['single'];
  return [ends ? 'bottom' : 'middle'];
}
