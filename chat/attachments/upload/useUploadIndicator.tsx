import {
  getAttachmentPreviewUrl,
  isLocalUrl,
  type MessageAttachment,
  resolveAttachmentFullByteSize,
} from '../../../clients/chat';
import { AttachmentFileUploadProgressIndicator } from '../../composer/progress/AttachmentFileUploadProgressIndicator';
import { usePendingAttachmentUpload } from '../../composer/progress/usePendingAttachmentUpload';
import { useSideStyles } from '../cardStyles';
import { localIdOf } from './localIdOf';

/** The progress line for a card in a message, for as long as its file is being uploaded from this phone. */
export function useUploadIndicator(attachment: MessageAttachment) {
  const { text } = useSideStyles();
  const sourceUrl = getAttachmentPreviewUrl(attachment, attachment.asset_url, attachment.image_url);
  const localId = isLocalUrl(sourceUrl) ? localIdOf(attachment) : undefined;
  return usePendingAttachmentUpload(localId).isUploading ? (
    <AttachmentFileUploadProgressIndicator
      labelStyle={text}
      localId={localId}
      sourceUrl={sourceUrl}
      totalBytes={resolveAttachmentFullByteSize(attachment)}
    />
  ) : undefined;
}
