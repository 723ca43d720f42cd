import { FileTypes, getAttachmentPreviewUrl, type MessageAttachment } from '../../../clients/chat';
import { getPlayableVideoUrl } from '../../message/helpers/getPlayableVideoUrl';

/** The address under which a picture is shown, or a video played. */
export function getUrlOfImageAttachment(attachment: MessageAttachment, giphyVersion = 'fixed_height') {
  if (attachment.type === FileTypes.Giphy)
    return attachment.giphy?.[giphyVersion]?.url || attachment.thumb_url;
  if (attachment.type === FileTypes.Video) return getPlayableVideoUrl(attachment);
  return getAttachmentPreviewUrl(attachment, attachment.image_url, attachment.asset_url);
}
