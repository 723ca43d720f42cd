/*
 * Reduces a message or draft to one line of text and the name of an icon. Each of the two rules
 * goes through its cases in order of precedence, with deletion first, and falls back on the kinds
 * that `kindOf` gives the attachments. They are decided apart, so a message with a text of its own
 * can still carry the icon of its photos.
 */
import { FileTypes, type Message, type MessageAttachment, nowNs } from '../../../clients/chat';
import { formatDuration } from '../i18n/dates';
import type { Translator } from '../i18n/translator';
import { type AttachmentKind, kindOf } from './useGroupedAttachments';

/** A message, or a draft that is still being written. */
export type PreviewedMessage = Partial<
  Pick<Message, 'attachments' | 'poll_id' | 'shared_location' | 'text' | 'type'>
>;

/**
 * `as const` keeps the names as literal types, so the icon rule returns a union of known names and
 * not just a string.
 */
const ICON_OF_KIND = {
  audios: 'Mic',
  files: 'File',
  giphys: 'File',
  images: 'PhotoIcon',
  videos: 'VideoIcon',
  voiceRecordings: 'Mic',
} as const;

/** The kind of all the attachments, if they have the same. */
function sharedKind(attachments: MessageAttachment[]): AttachmentKind | undefined {
  const [first, ...others] = attachments.map(kindOf);
  // `every` holds for an empty list, so a single attachment yields its own kind. No attachments,
  // or several of unknown kind, yield undefined.
  return others.every((kind) => kind === first) ? first : undefined;
}

const isLinkPreview = ({ og_scrape_url, type }: MessageAttachment) =>
  type === FileTypes.Image && og_scrape_url;

export function getPreviewIconName({ attachments = [], poll_id, shared_location, type }: PreviewedMessage) {
  if (type === 'deleted') return 'CircleBan';
  if (poll_id) return 'PollIcon';
  if (shared_location) return 'MapPin';
  // Must come before the kinds: one link among photos is enough for this icon.
  if (attachments.some(isLinkPreview)) return 'Link';
  const kind = sharedKind(attachments);
  if (kind) return ICON_OF_KIND[kind];
  // Reached when the kinds differ or are unknown. A photo beside a document gives "File", while a
  // voice recording beside an unknown type gives nothing.
  return attachments.map(kindOf).some((other) => other && other !== 'voiceRecordings') ? 'File' : undefined;
}

function describeOne(attachment: MessageAttachment, t: Translator) {
  switch (kindOf(attachment)) {
    case 'images':
      return t('messagePreview.photo.label', 'Photo');
    case 'videos':
      return t('messagePreview.video.label', 'Video');
    case 'audios':
      return t('messagePreview.audio.label', 'Audio');
    // A recording without a duration counts as 0 seconds and shows "0:00".
    case 'voiceRecordings':
      return t('messagePreview.voiceMessage.label', 'Voice message ({{duration}})', {
        duration: formatDuration(attachment.custom?.duration ?? 0, 'm:ss'),
      });
    case 'files':
      return attachment.title;
    // Takes the kinds without a case above. An unknown type ends up as "1 File", by way of the
    // default in describeByCount.
    default:
      return describeByCount([attachment], t);
  }
}

function describeByCount(attachments: MessageAttachment[], t: Translator) {
  const count = attachments.length;
  switch (sharedKind(attachments)) {
    case 'images':
      return t('messagePreview.photos.label', {
        count,
        defaultValue_one: '{{count}} Photo',
        defaultValue_other: '{{count}} Photos',
      });
    case 'videos':
      return t('messagePreview.videos.label', {
        count,
        defaultValue_one: '{{count}} Video',
        defaultValue_other: '{{count}} Videos',
      });
    case 'audios':
      return t('messagePreview.audios.label', {
        count,
        defaultValue_one: '{{count}} Audio',
        defaultValue_other: '{{count}} Audios',
      });
    case 'voiceRecordings':
      return t('messagePreview.voiceMessages.label', {
        count,
        defaultValue_one: '{{count}} Voice message',
        defaultValue_other: '{{count}} Voice messages',
      });
    // Mixed kinds land here as well, so a photo and a document are "2 Files".
    default:
      return t('messagePreview.files.label', {
        count,
        defaultValue_one: '{{count}} File',
        defaultValue_other: '{{count}} Files',
      });
  }
}

export function getPreviewText(
  { attachments = [], shared_location, text, type }: PreviewedMessage,
  t: Translator,
  pollName?: string,
): string | undefined {
  if (type === 'deleted') return t('message.deleted.text', 'Message deleted');
  // An empty or missing name falls through, and the poll is then described like any other message.
  if (pollName) return pollName;
  if (shared_location) {
    // Both sides are in nanoseconds. The clock is read at the call, so a shown "Live Location"
    // changes only when the text is computed again.
    return shared_location.end_at && shared_location.end_at > nowNs()
      ? t('messagePreview.liveLocation.label', 'Live Location')
      : t('messagePreview.location.label', 'Location');
  }
  // One giphy among other attachments is enough, and it wins over a written text.
  if (attachments.map(kindOf).includes('giphys')) return t('messagePreview.giphy.label', 'Giphy');
  // Trimming only decides whether there is a text; the text itself is returned with its spaces.
  if (text?.trim()) return text;
  const [first, second] = attachments;
  if (!first) return '';
  return second ? describeByCount(attachments, t) : describeOne(first, t);
}
