/*
 * Decides what a message's bubble has to show. Attachments are first sorted into files, pictures,
 * videos and the rest, in one pass where earlier items affect later ones. Those groups, with the
 * message and two flags, then answer block by block whether there is something to draw.
 */
import {
  FileTypes,
  getAttachmentPreviewUrl,
  isScrapedContent,
  type Message,
  type MessageAttachment,
} from '../../../clients/chat';
import type { MessageContentType } from '../../root/contexts/MessagesContext';
import { getPlayableVideoUrl } from '../helpers/getPlayableVideoUrl';

export interface AttachmentGroups {
  /**
   * Also takes audio, voice recordings, scraped images and videos that cannot be played.
   */
  files: MessageAttachment[];
  images: MessageAttachment[];
  otherAttachments: MessageAttachment[];
  videos: MessageAttachment[];
}

/** Attachments of other kinds show only ahead of the rest, and give way to files, pictures and videos. */
export function groupAttachments(
  attachments: MessageAttachment[] | undefined,
  canPlayVideos: boolean,
): AttachmentGroups {
  const groups: AttachmentGroups = { files: [], images: [], otherAttachments: [], videos: [] };
  // These three arrays are only pushed to, so the short names stay valid. `otherAttachments` gets
  // replaced and must be read through `groups`.
  const { files, images, videos } = groups;
  const addInPlaceOfOthers = (group: MessageAttachment[], attachment: MessageAttachment) => {
    group.push(attachment);
    groups.otherAttachments = [];
  };

  for (const attachment of attachments ?? []) {
    const { image_url, og_scrape_url, thumb_url, type } = attachment;
    if (type === FileTypes.File) {
      addInPlaceOfOthers(files, attachment);
    } else if (type === FileTypes.Video && !og_scrape_url) {
      // The address goes onto a copy, which leaves the message's own attachment unchanged.
      if (!canPlayVideos) addInPlaceOfOthers(files, attachment);
      else addInPlaceOfOthers(videos, { ...attachment, image_url: getPlayableVideoUrl(attachment) });
    } else if (type === FileTypes.Audio || type === FileTypes.VoiceRecording) {
      // A plain push keeps cards gathered so far, yet a filled `files` shuts out later ones: card
      // then voice keeps both, voice then card keeps only the voice.
      files.push(attachment);
    } else if (type === FileTypes.Image) {
      // An image that is neither scraped nor has a preview address joins no group.
      if (isScrapedContent(attachment)) files.push(attachment);
      else if (getAttachmentPreviewUrl(attachment, image_url, thumb_url))
        addInPlaceOfOthers(images, attachment);
    } else if (!files.length && !images.length && !videos.length) {
      // Videos with a scrape address end up here as well, since the video branch turns them down.
      groups.otherAttachments.push(attachment);
    }
  }
  return groups;
}

interface Content extends AttachmentGroups {
  hasAttachmentActions: boolean;
  isAIGenerated: boolean;
  message: Message;
}

/**
 * The `Record` type demands a test for each known block, so a new content type fails to compile
 * until it has one.
 */
const HAS_BLOCK: Record<MessageContentType, (content: Content) => boolean> = {
  // A quote is held back when the attachments have actions.
  quoted_reply: ({ hasAttachmentActions, message }) =>
    Boolean(message.quoted_message) && !hasAttachmentActions,
  gallery: ({ images, videos }) => images.length + videos.length > 0,
  files: ({ files }) => files.length > 0,
  poll: ({ message }) => Boolean(message.poll_id),
  ai_text: ({ isAIGenerated }) => isAIGenerated,
  attachments: ({ otherAttachments }) => otherAttachments.length > 0,
  location: ({ message }) => Boolean(message.shared_location),
  // An empty string counts as no text.
  text: ({ message }) => Boolean(message.text),
};

/** Whether the message has anything to show in that block of its bubble. A name of an app's own goes with the text. */
export const hasBlock = (block: MessageContentType, content: Content): boolean =>
  (HAS_BLOCK[block] ?? HAS_BLOCK.text)(content);
