/*
 * Shows the progress of an attachment upload. The outer component decides from the id and the
 * address whether there is anything to follow; the inner one follows the upload and draws an
 * overlay, a spinner or a ring.
 */
import { ActivityIndicator, type StyleProp, View, type ViewStyle } from 'react-native';
import { isLocalUrl } from '../../../clients/chat';
import { usePendingAttachmentUpload } from '../../composer/progress/usePendingAttachmentUpload';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { useTheme } from '../../theme/ThemeContext';
import { centred, square } from '../../ui/shapes';

export interface AttachmentUploadIndicatorProps {
  /**
   * Applies to the compact variant, as does style; the overlay receives neither.
   */
  containerStyle?: StyleProp<ViewStyle>;
  localId?: string;
  size?: number;
  /** Nothing is drawn for an address that is remote already. */
  sourceUrl?: string;
  strokeWidth?: number;
  style?: StyleProp<ViewStyle>;
  testID?: string;
  /** "overlay" covers a picture. */
  variant?: 'compact' | 'overlay';
}

const COMPACT = { size: 16, strokeWidth: 2 };
const OVERLAY = { size: 28, strokeWidth: 3 };
/**
 * Lets a press through to whatever lies beneath the ring.
 */
const UNTOUCHABLE = { pointerEvents: 'none' } as const;

/** The ring itself, for as long as the upload of `localId` runs. */
export function AttachmentUploadIndicatorUI({
  containerStyle,
  localId,
  size = COMPACT.size,
  strokeWidth = COMPACT.strokeWidth,
  style,
  testID,
  variant = 'compact',
}: Omit<AttachmentUploadIndicatorProps, 'sourceUrl'>) {
  const { CircularProgressIndicator, MediaUploadProgressOverlay } = useComponentsContext();
  const { semantics } = useTheme().theme;
  const { isUploading, uploadProgress } = usePendingAttachmentUpload(localId);
  if (!isUploading) return null;

  // The defaults are the compact ones, so a size or stroke equal to them is swapped for the
  // overlay's: 16 becomes 28, while 20 stays 20.
  if (variant === 'overlay') {
    return (
      <MediaUploadProgressOverlay
        progress={uploadProgress}
        size={size === COMPACT.size ? OVERLAY.size : size}
        strokeWidth={strokeWidth === COMPACT.strokeWidth ? OVERLAY.strokeWidth : strokeWidth}
        testID={testID}
      />
    );
  }
  // Until a first number arrives there is a spinner. A progress of 0 is a number and already draws
  // the ring.
  return (
    <View style={[UNTOUCHABLE, containerStyle]}>
      {uploadProgress === undefined ? (
        <View style={[centred, square(size), style]} testID={testID}>
          <ActivityIndicator aria-hidden color={semantics.accentPrimary} size={size} />
        </View>
      ) : (
        <CircularProgressIndicator
          backgroundColor={semantics.backgroundCoreElevation0}
          filledColor={semantics.accentPrimary}
          progress={uploadProgress}
          size={size}
          strokeWidth={strokeWidth}
          style={style}
          testID={testID}
          unfilledColor={semantics.borderCoreDefault}
        />
      )}
    </View>
  );
}

/** A ring for as long as a file from this phone is being uploaded. */
export function AttachmentUploadIndicator(props: AttachmentUploadIndicatorProps) {
  // Decided before the inner component is mounted, so a remote picture never starts following an
  // upload.
  return props.localId && isLocalUrl(props.sourceUrl) ? <AttachmentUploadIndicatorUI {...props} /> : null;
}
