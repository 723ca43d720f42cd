/*
 * Draws a file attachment as a pressable card around a FilePreview, which is looked up in the
 * components context and not imported. The attachment, icon size and styles are picked out of the
 * props, and whatever remains goes to AttachmentPressable as overrides.
 */
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { useMessageContext } from '../../root/contexts/MessageContext';
import { openUrlSafely } from '../../root/openUrlSafely';
import { AttachmentPressable, type AttachmentPressProps } from '../AttachmentPressable';
import { useSideStyles } from '../cardStyles';
import { useUploadIndicator } from '../upload/useUploadIndicator';
import type { FilePreviewProps } from './FilePreview';

export interface FileAttachmentProps
  extends AttachmentPressProps,
    Pick<FilePreviewProps, 'attachment' | 'attachmentIconSize' | 'styles'> {}

/** The card of a file in a message. A press opens the file outside the app. */
export function FileAttachment({
  attachment,
  attachmentIconSize,
  styles,
  ...overrides
}: FileAttachmentProps) {
  const { FilePreview } = useComponentsContext();
  const { messageHasOnlySingleAttachment } = useMessageContext();
  // Styles from the caller replace these colours as a whole and are not merged with them. Without
  // them, the surface is left out for a message's single attachment: the container is then false,
  // which React Native skips in a style list.
  const { surface, text } = useSideStyles();
  const indicator = useUploadIndicator(attachment);

  return (
    <AttachmentPressable
      additionalInfo={{ attachment }}
      defaultHandler={() => openUrlSafely(attachment.asset_url)}
      emitter="fileAttachment"
      overrides={overrides}
      testID="file-attachment"
    >
      <FilePreview
        attachment={attachment}
        attachmentIconSize={attachmentIconSize}
        indicator={indicator}
        styles={styles ?? { container: !messageHasOnlySingleAttachment && surface, size: text, title: text }}
      />
    </AttachmentPressable>
  );
}

FileAttachment.displayName = 'FileAttachment{messageItemView{file}}';
