/*
 * Shows how far the upload of a file has come, as a ring with the sent and total size beside it.
 * The local id reaches usePendingAttachmentUpload only when the source is a local address;
 * otherwise the hook reports an idle upload and nothing is drawn.
 */
import { type StyleProp, Text, type TextStyle, View, type ViewStyle } from 'react-native';
import { isLocalUrl } from '../../../clients/chat';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { createStyles } from '../../theme/createStyles';
import { primitives } from '../../theme/tokens/primitives';
import { finePrint } from '../../ui/textStyles';
import { usePendingAttachmentUpload } from './usePendingAttachmentUpload';

export interface AttachmentFileUploadProgressIndicatorProps {
  containerStyle?: StyleProp<ViewStyle>;
  labelStyle?: StyleProp<TextStyle>;
  localId?: string;
  /** Nothing is drawn for an address that is remote already. */
  sourceUrl?: string;
  /**
   * May be text, such as "5000000"; it is parsed before use.
   */
  totalBytes?: number | string;
}

/**
 * Counts in decimal millions: 2,340,000 bytes give "2.3 MB" and 40,000 give "0.0 MB".
 */
const megabytes = (bytes: number) => `${(bytes / 1_000_000).toFixed(1)} MB`;

/** The upload's ring, and beside it how much of the file has been sent. */
export function AttachmentFileUploadProgressIndicator({
  containerStyle,
  labelStyle,
  localId,
  sourceUrl,
  totalBytes,
}: AttachmentFileUploadProgressIndicatorProps) {
  const styles = useStyles();
  const { AttachmentUploadIndicator } = useComponentsContext();
  // The hook has to run on each render, so a remote source passes undefined instead of skipping
  // the call. An unknown progress counts as 0 in the label.
  const { isUploading, uploadProgress = 0 } = usePendingAttachmentUpload(
    isLocalUrl(sourceUrl) ? localId : undefined,
  );
  if (!isUploading) return null;

  // A missing size becomes NaN, which leaves the ring without a label, as does zero. With
  // 5,000,000 bytes at 40 percent the label reads "2.0 MB / 5.0 MB".
  const total = Number.parseFloat(String(totalBytes));
  return (
    <View style={[styles.row, containerStyle]}>
      <AttachmentUploadIndicator localId={localId} sourceUrl={sourceUrl} />
      {Number.isFinite(total) && total > 0 ? (
        <Text numberOfLines={1} style={[styles.label, labelStyle]}>
          {`${megabytes((total * uploadProgress) / 100)} / ${megabytes(total)}`}
        </Text>
      ) : null}
    </View>
  );
}

const useStyles = createStyles(({ semantics }) => ({
  label: { ...finePrint, color: semantics.textSecondary, flexShrink: 1, fontVariant: ['tabular-nums'] },
  row: { alignItems: 'center', flexDirection: 'row', gap: primitives.spacingXxs, maxWidth: '100%' },
}));
