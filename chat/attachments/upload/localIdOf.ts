/*
 * Gives an upload's local id, or undefined for other attachments.
 */
import { isLocalUploadAttachment, type MessageAttachment } from '../../../clients/chat';

export const localIdOf = (attachment: MessageAttachment) =>
  isLocalUploadAttachment(attachment) ? attachment.localMetadata.id : undefined;
