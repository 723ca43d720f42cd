/*
 * Picks a video's address: the asset's, else the image's, else the picked file's while the
 * attachment is a local upload.
 */
import { isLocalUploadAttachment, type MessageAttachment } from '../../../clients/chat';

export function getPlayableVideoUrl(attachment: MessageAttachment): string | undefined {
  const pickedFile = isLocalUploadAttachment(attachment) ? attachment.localMetadata.file.uri : undefined;
  return attachment.asset_url ?? attachment.image_url ?? pickedFile;
}
