import { FileTypes, type Message, type MessageAttachment, MessageStatusTypes } from '../../../clients/chat';

export const isBlockedMessage = (message: Message) => message.moderation?.action === 'blocked';

export const isBouncedMessage = (message: Message) => message.moderation?.action === 'bounced';

/** The message could not be sent, or the service refused it. */
export const isErrorMessage = (message: Message) =>
  message.type === 'error' || message.status === MessageStatusTypes.FAILED;

/** How many members played the message's recording. */
export const getPlayedCount = (message: Message) => message.mark_groups?.played?.latest_by.length ?? 0;

export const isAnimatedCard = ({ type }: MessageAttachment) =>
  type === FileTypes.Giphy || type === FileTypes.Imgur;
