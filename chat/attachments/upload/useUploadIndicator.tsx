import {
  getAttachmentPreviewUrl,
  isLocalUrl,
  type MessageAttachment,
  resolveAttachmentFullByteSize,
} from '../../../clients/chat';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { useSideStyles } from '../cardStyles';
import { localIdOf } from './localIdOf';
import { usePendingAttachmentUpload } from './usePendingAttachmentUpload';

/** The progress line for a card in a message, for as long as its file is being uploaded from this phone. */
export function useUploadIndicator(attachment: MessageAttachment) {
  const { AttachmentFileUploadProgressIndicator } = useComponentsContext();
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
