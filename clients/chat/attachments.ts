import { FileTypes, type LocalAttachment, type MessageAttachment } from './records';

const isOfType = (type: string) => (attachment: MessageAttachment) => attachment.type === type;

export const isScrapedContent = (attachment: MessageAttachment): boolean =>
  Boolean(attachment.og_scrape_url || attachment.title_link);

export const isGiphyAttachment = isOfType(FileTypes.Giphy);
export const isVoiceRecordingAttachment = isOfType(FileTypes.VoiceRecording);
export const isAudioAttachment = isOfType(FileTypes.Audio);

/** The picture of a link preview is none. */
export const isImageAttachment = (attachment: MessageAttachment): boolean =>
  attachment.type === FileTypes.Image && !isScrapedContent(attachment);

export const isVideoAttachment = (attachment: MessageAttachment): boolean =>
  attachment.type === FileTypes.Video && !isScrapedContent(attachment);

/** A list of MIME types that is not empty narrows the answer to files of those types. */
export function isFileAttachment(attachment: MessageAttachment, mimeTypes: string[] = []): boolean {
  if (attachment.type !== FileTypes.File) return false;
  return !mimeTypes.length || mimeTypes.includes(attachment.custom?.mime_type ?? '');
}

export const isLocalUploadAttachment = (attachment: MessageAttachment): attachment is LocalAttachment =>
  'localMetadata' in attachment && Boolean(attachment.localMetadata);

const localAnd =
  (isOfKind: (attachment: MessageAttachment) => boolean) =>
  (attachment: MessageAttachment): boolean =>
    isLocalUploadAttachment(attachment) && isOfKind(attachment);

export const isLocalImageAttachment = localAnd(isImageAttachment);
export const isLocalVideoAttachment = localAnd(isVideoAttachment);
export const isLocalAudioAttachment = localAnd(isAudioAttachment);
export const isLocalVoiceRecordingAttachment = localAnd(isVoiceRecordingAttachment);
export const isLocalFileAttachment = localAnd(isFileAttachment);

/** Only the schemes http and https are remote; a file's name may well hold those letters. */
export const isLocalUrl = (url?: string): boolean => Boolean(url) && !/^https?:/i.test(url ?? '');

/** The local file for an upload from this phone, else the first address, else the second. */
export function getAttachmentPreviewUrl(
  attachment: MessageAttachment,
  first?: string,
  second?: string,
): string | undefined {
  const local = isLocalUploadAttachment(attachment) ? attachment.localMetadata : undefined;
  return local?.file.uri || first || second || undefined;
}

export function resolveAttachmentFullByteSize(attachment: MessageAttachment): number | string | undefined {
  const localSize = isLocalUploadAttachment(attachment) ? attachment.localMetadata.file.size : undefined;
  return attachment.custom?.file_size || localSize || undefined;
}

const SIZE_UNITS = ['B', 'KB', 'MB', 'GB'];

/** "2.4 MB", in steps of a thousand as phones count; empty for an unknown size. */
export function getFileSizeDisplayText(bytes?: number | string): string {
  let size = typeof bytes === 'string' ? Number.parseFloat(bytes) : (bytes ?? Number.NaN);
  if (!Number.isFinite(size) || size < 0) return '';
  let unit = 0;
  for (; size >= 999.95 && unit < SIZE_UNITS.length - 1; unit++) size /= 1000;
  return `${Number(size.toFixed(1))} ${SIZE_UNITS[unit]}`;
}

/** "0:07", "12:05" or "1:02:03", from milliseconds. */
export function getDurationLabelFromDuration(ms: number): string {
  const total = Number.isFinite(ms) ? Math.max(0, Math.floor(ms / 1000)) : 0;
  const [hours, minutes, seconds] = [Math.floor(total / 3600), Math.floor(total / 60) % 60, total % 60];
  const twoDigits = (value: number) => String(value).padStart(2, '0');
  return `${hours ? `${hours}:${twoDigits(minutes)}` : minutes}:${twoDigits(seconds)}`;
}

/** A phone's image view loads no address that leaves out its scheme. */
export function makeImageCompatibleUrl(url: string): string {
  const trimmed = url.trim();
  return trimmed.startsWith('//') ? `https:${trimmed}` : trimmed;
}

/** For comparing only. */
export const getUrlWithoutParams = (url?: string): string | undefined => url?.split('?')[0];
