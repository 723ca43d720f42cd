import { useComponentsContext } from '../../root/components/ComponentsContext';
import { createStyles } from '../../theme/createStyles';
import { primitives } from '../../theme/tokens/primitives';
import { PreviewFrame, type UploadPreviewProps } from './PreviewFrame';
import { useFileUploadIndicator } from './useFileUploadIndicator';

export function FileAttachmentUploadPreview({
  attachment,
  handleRetry,
  removeAttachments,
}: UploadPreviewProps) {
  const styles = useStyles();
  const slots = useComponentsContext();
  const indicator = useFileUploadIndicator({ attachment, handleRetry });
  return (
    <PreviewFrame
      attachment={attachment}
      removeAttachments={removeAttachments}
      style={styles.wrapper}
      testID="file-attachment-upload-preview"
    >
      <slots.FilePreview
        attachment={attachment}
        indicator={indicator}
        styles={{ container: styles.card }}
        titleNumberOfLines={1}
      />
    </PreviewFrame>
  );
}

const useStyles = createStyles(({ messageComposer, semantics }) => ({
  // On a narrow phone the row has less room than a card's usual width.
  wrapper: { flexShrink: 1, ...messageComposer.fileAttachmentUploadPreview.wrapper },
  // As high as a picture's tile in every state, so that the composer does not jump when an upload fails.
  card: {
    alignItems: 'center',
    borderColor: semantics.borderCoreDefault,
    borderRadius: primitives.radiusLg,
    borderWidth: 1,
    minHeight: 72,
    paddingEnd: primitives.spacingSm,
    paddingStart: primitives.spacingMd,
    paddingVertical: 0,
  },
}));
