import { View, type ViewProps } from 'react-native';
import type { LocalAttachment } from '../../../clients/chat';
import { primitives } from '../../theme/tokens/primitives';
import { AttachmentRemoveControl } from '../AttachmentRemoveControl';
import { topCorner } from '../look';

export interface UploadPreviewProps {
  attachment: LocalAttachment;
  handleRetry: (attachment: LocalAttachment) => void;
  /** Takes local ids. */
  removeAttachments: (ids: string[]) => void;
}

interface PreviewFrameProps extends ViewProps, Omit<UploadPreviewProps, 'handleRetry'> {
  /** The preview has a button of its own near the cross. */
  hasButton?: boolean;
}

/** Short of the middle of a picture: whoever presses there means the picture, and not to lose it. */
const REACH = 16;
/** Short of a sound's speed, and of what tries a failed upload again. */
const REACH_BESIDE_BUTTON = 8;

/** Leaves room around a preview for the remove control over its corner. */
export function PreviewFrame({
  attachment,
  children,
  hasButton = attachment.localMetadata.uploadState === 'failed',
  removeAttachments,
  style,
  testID,
}: PreviewFrameProps) {
  return (
    <View style={[{ padding: primitives.spacingXxs }, style]} testID={testID}>
      {children}
      <View style={topCorner}>
        <AttachmentRemoveControl
          onPress={() => removeAttachments([attachment.localMetadata.id])}
          reach={hasButton ? REACH_BESIDE_BUTTON : REACH}
        />
      </View>
    </View>
  );
}
