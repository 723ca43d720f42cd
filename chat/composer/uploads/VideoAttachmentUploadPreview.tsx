/*
 * Draws a video attachment as a picture tile with a pill for its length on top. Without a still to
 * show it hands all its props to the file preview instead. With one, the still travels to the
 * picture preview inside a copied attachment. The pill can also be used by itself, and prints its
 * length as a timer or in words.
 */
import { Text, View } from 'react-native';
import { getDurationLabelFromDuration } from '../../../clients/chat';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { usePendingUploadsEnabled } from '../../root/contexts/MessageComposerContext';
import { createStyles } from '../../theme/createStyles';
import { useTheme } from '../../theme/ThemeContext';
import { primitives } from '../../theme/tokens/primitives';
import { round } from '../../ui/shapes';
import { row } from '../look';
import { getIndicatorTypeForFileState } from './indicatorType';
import type { UploadPreviewProps } from './PreviewFrame';

export function VideoAttachmentUploadPreview(props: UploadPreviewProps) {
  const { FileAttachmentUploadPreview, ImageAttachmentUploadPreview } = useComponentsContext();
  const pendingUploadsEnabled = usePendingUploadsEnabled();
  const { attachment, handleRetry } = props;
  const { localMetadata } = attachment;
  const previewUri = attachment.thumb_url ?? localMetadata.previewUri;
  if (!previewUri) return <FileAttachmentUploadPreview {...props} />;

  // The pill would cover the badge of a failed or refused upload.
  const { uploadState } = localMetadata;
  // While uploading, only the pending uploads setting decides. In other states the pill shows if
  // the state has no indicator: 'finished' shows it, 'failed' and 'blocked' do not.
  const showsPill =
    uploadState === 'uploading' ? pendingUploadsEnabled : !getIndicatorTypeForFileState(uploadState);
  // The copy is for drawing only: handleRetry is bound to the original attachment, so a retry does
  // not get the altered metadata.
  return (
    <View>
      <ImageAttachmentUploadPreview
        {...props}
        attachment={{ ...attachment, localMetadata: { ...localMetadata, previewUri } }}
        handleRetry={() => handleRetry(attachment)}
      />
      {showsPill && (
        <VideoAttachmentMetadataPill
          duration={localMetadata.file.duration ?? attachment.custom?.duration}
          format="descriptive"
        />
      )}
    </View>
  );
}

/** "7s", "2m" or "1m 5s". */
export function formatMsToMinSec(ms: number): string {
  // Part seconds are dropped and less than a second counts as one, so the label is not empty: 400
  // gives "1s".
  const total = Math.max(1, Math.floor(ms / 1000));
  const [minutes, seconds] = [Math.floor(total / 60), total % 60];
  // A zero part is falsy and drops out: 120_000 gives 2 and 0, hence "2m". Hours are not split
  // off: 3_600_000 gives "60m".
  return [minutes && `${minutes}m`, seconds && `${seconds}s`].filter(Boolean).join(' ');
}

export interface VideoAttachmentMetadataPillProps {
  /** Milliseconds. */
  duration?: number;
  format?: 'descriptive' | 'timer';
}

export function VideoAttachmentMetadataPill({
  duration,
  format = 'timer',
}: VideoAttachmentMetadataPillProps) {
  const styles = useStyles();
  const { semantics } = useTheme().theme;
  const { icons } = useComponentsContext();
  // Zero counts as no length. This return stands after the hooks, which must run in each render.
  if (!duration) return null;
  return (
    <View style={styles.pill}>
      <icons.Recorder pathFill={semantics.textOnInverse} size={12} />
      <Text numberOfLines={1} style={styles.text}>
        {format === 'timer' ? getDurationLabelFromDuration(duration) : formatMsToMinSec(duration)}
      </Text>
    </View>
  );
}

/**
 * The pill takes no presses, so they reach the tile beneath it.
 */
const useStyles = createStyles(({ messageComposer: { videoAttachmentUploadPreview: slot }, semantics }) => ({
  pill: {
    ...round,
    ...row,
    backgroundColor: semantics.badgeBgInverse,
    bottom: primitives.spacingXs,
    gap: primitives.spacingXxs,
    paddingHorizontal: primitives.spacingXs,
    paddingVertical: primitives.spacingXxs,
    pointerEvents: 'none',
    position: 'absolute',
    start: primitives.spacingXs,
    ...slot.durationContainer,
  },
  text: {
    color: semantics.textOnInverse,
    fontSize: primitives.typographyFontSizeXxs,
    fontWeight: primitives.typographyFontWeightBold,
    ...slot.durationText,
  },
}));
