import { useWindowDimensions } from 'react-native';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { createStyles } from '../../theme/createStyles';
import { primitives } from '../../theme/tokens/primitives';
import { PreviewFrame, type UploadPreviewProps } from './PreviewFrame';
import { useFileUploadIndicator } from './useFileUploadIndicator';

/** On a narrower phone the shortest waveform would run under the speed button. */
const LEAST_WIDTH_FOR_SPEED = 360;

export function AudioAttachmentUploadPreview({
  attachment,
  handleRetry,
  removeAttachments,
}: UploadPreviewProps) {
  const styles = useStyles();
  const { AudioAttachment } = useComponentsContext();
  const { width } = useWindowDimensions();
  const indicator = useFileUploadIndicator({ attachment, handleRetry });
  return (
    <PreviewFrame
      attachment={attachment}
      hasButton
      removeAttachments={removeAttachments}
      testID="audio-attachment-upload-preview"
    >
      <AudioAttachment
        containerStyle={styles.card}
        indicator={indicator}
        isPreview
        item={{ ...attachment, id: attachment.localMetadata.id }}
        showSpeedSettings={width >= LEAST_WIDTH_FOR_SPEED}
      />
    </PreviewFrame>
  );
}

const useStyles = createStyles(({ semantics }) => ({
  // As high as a file's card in every state, so that the composer does not jump when the upload ends.
  card: {
    borderColor: semantics.borderCoreDefault,
    borderRadius: primitives.radiusLg,
    borderWidth: 1,
    minHeight: 72,
    paddingVertical: 0,
    width: '100%',
  },
}));
