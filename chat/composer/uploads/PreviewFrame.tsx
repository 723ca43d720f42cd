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

/** Leaves room around a preview for the remove control over its corner. */
export function PreviewFrame({ attachment, children, removeAttachments, style, testID }: PreviewFrameProps) {
  return (
    <View style={[{ padding: primitives.spacingXxs }, style]} testID={testID}>
      {children}
      <View style={topCorner}>
        <AttachmentRemoveControl onPress={() => removeAttachments([attachment.localMetadata.id])} />
      </View>
    </View>
  );
}
