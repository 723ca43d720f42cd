/*
 * Sorts messages into the names by which the list decides whose view a row may reuse. The
 * message's own type is looked at first, then its content in a fixed order, and attachments are
 * reduced to a single kind.
 */
import {
  FileTypes,
  getAttachmentPreviewUrl,
  type Message,
  type MessageAttachment,
} from '../../../clients/chat';
import { isVideoPlayerAvailable } from '../../root/native/NativeHandlers';

/** Of several attachments the earliest kind here names the message's type. */
const KINDS = ['gallery', 'giphy', 'audio', 'file', 'card'] as const;

/**
 * A link counts before the file kinds only for images: one with a title_link becomes a card, while
 * a playable video with a title_link but no og_scrape_url stays in the gallery.
 */
function kindOf(attachment: MessageAttachment): (typeof KINDS)[number] | undefined {
  const { image_url, og_scrape_url, thumb_url, title_link, type } = attachment;
  const isLink = Boolean(og_scrape_url || title_link);
  if (type === FileTypes.Image && !isLink && getAttachmentPreviewUrl(attachment, image_url, thumb_url))
    return 'gallery';
  if (type === FileTypes.Video && !og_scrape_url && isVideoPlayerAvailable()) return 'gallery';
  if (type === FileTypes.Giphy) return 'giphy';
  if (type === FileTypes.Audio || type === FileTypes.VoiceRecording) return 'audio';
  if (type === FileTypes.File) return 'file';
  return isLink ? 'card' : undefined;
}

/**
 * For a file followed by a plain image the kinds are file and gallery, and the result is
 * message-with-gallery, whatever their order. If none has a kind, the name ends in attachments.
 */
function getAttachmentItemType(attachments: MessageAttachment[]) {
  const kinds = attachments.map(kindOf);
  return `message-with-${KINDS.find((kind) => kinds.includes(kind)) ?? 'attachments'}`;
}

/** The list reuses a row's view only for a message of the same type. */
export function getItemTypeInternal(message: Message): string {
  if (message.type === 'deleted') return 'deleted-message';
  if (message.type === 'system') return 'system-message';
  if (message.type !== 'regular') return 'generic-message';
  if (message.attachments?.length) return getAttachmentItemType(message.attachments);
  if (message.poll_id) return 'message-with-poll';
  if (message.quoted_message_id) return 'message-with-quote';
  if (message.shared_location) return 'message-with-shared-location';
  return message.text ? 'message-with-text' : 'message-with-nothing';
}
