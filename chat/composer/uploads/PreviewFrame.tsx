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

type PreviewFrameProps = ViewProps & Omit<UploadPreviewProps, 'handleRetry'>;

/** Beside the button that tries a failed upload again. */
const REACH_BESIDE_RETRY = 12;

/** Leaves room around a preview for the remove control over its corner. */
export function PreviewFrame({ attachment, children, removeAttachments, style, testID }: PreviewFrameProps) {
  const { id, uploadState } = attachment.localMetadata;
  return (
    <View style={[{ padding: primitives.spacingXxs }, style]} testID={testID}>
      {children}
      <View style={topCorner}>
        <AttachmentRemoveControl
          onPress={() => removeAttachments([id])}
          reach={uploadState === 'failed' ? REACH_BESIDE_RETRY : undefined}
        />
      </View>
    </View>
  );
}
