import { generateRandomId } from '../../shared';
import { isLocalUploadAttachment } from '../attachments';
import {
  FileTypes,
  type LocalAttachment,
  type MessageAttachment,
  type PickedFile,
  type UploadState,
} from '../records';

// Other pictures, drawings with scripts among them, travel as files. "image/*" is a photo whose picker told no more.
const DRAWABLE_IMAGE = /^image\/(jpe?g|png|gif|webp|avif|hei[cf]|\*)$/i;

function kindOf(mimeType: string): string {
  if (DRAWABLE_IMAGE.test(mimeType)) return FileTypes.Image;
  if (/^video\//i.test(mimeType)) return FileTypes.Video;
  return /^audio\//i.test(mimeType) ? FileTypes.Audio : FileTypes.File;
}

/** The attachment for a file that was picked or shot, ready for `uploadFile`. */
export function toLocalAttachment(picked: PickedFile): LocalAttachment {
  const { height, name, size, thumb_url, uri, width } = picked;
  // Field by field: a picker may tell much more, such as where a photo was taken, and an attachment is stored.
  const file = { duration: picked.duration, name, size, thumb_url, type: picked.type, uri };
  const type = kindOf(file.type);
  // A sound's card counts in seconds, as for a voice message.
  const duration = picked.duration && type === FileTypes.Audio ? picked.duration / 1000 : picked.duration;
  return {
    type,
    title: file.name,
    ...(width && height ? { original_width: width, original_height: height } : {}),
    ...(duration ? { duration } : {}),
    ...(thumb_url ? { thumb_url } : {}),
    custom: { mime_type: file.type, file_size: file.size, ...(duration ? { duration } : {}) },
    localMetadata: {
      id: generateRandomId(),
      uploadState: 'pending',
      previewUri: type === FileTypes.Image ? file.uri : undefined,
      file,
    },
  };
}

/** An attachment of a draft or of a message that is edited, in the form that the composer holds. */
export function restoreAttachment(attachment: MessageAttachment): LocalAttachment {
  if (isLocalUploadAttachment(attachment)) return attachment;
  const { asset_url, image_url, title = '', custom } = attachment;
  const file = {
    uri: asset_url ?? image_url ?? '',
    name: title,
    size: Number(custom?.file_size) || 0,
    type: custom?.mime_type ?? 'application/octet-stream',
    duration: attachment.duration ?? custom?.duration,
  };
  return { ...attachment, localMetadata: { id: generateRandomId(), uploadState: 'finished', file } };
}

export function withUploadState(attachment: LocalAttachment, uploadState: UploadState): LocalAttachment {
  return { ...attachment, localMetadata: { ...attachment.localMetadata, uploadState } };
}

export const needsUpload = (attachment: MessageAttachment): attachment is LocalAttachment =>
  isLocalUploadAttachment(attachment) && attachment.localMetadata.uploadState !== 'finished';
