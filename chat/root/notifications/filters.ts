import { CORE_NOTIFICATION_TYPE, isCanceledError, type NotificationRecord } from '../../../clients/chat';

export type NotificationFilter = (notification: NotificationRecord) => boolean;

/** An upload that the user cancelled is no failure to tell them of. */
export const excludeCanceledUploadNotifications: NotificationFilter = ({ originalError, type }) =>
  type !== CORE_NOTIFICATION_TYPE.attachmentUploadFailed || !isCanceledError(originalError);
