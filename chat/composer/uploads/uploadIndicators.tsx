/*
 * Draws how an upload stands, as lines for a file and as marks laid over a picture, each with a
 * form for an upload in progress, a failed one and a refused one. The components keep no upload
 * state: they draw what their props tell them, and a press on retry only calls back to the owner.
 * Icons and the picture's progress indicator come from the components context, texts from the
 * translations. One set of styles at the end serves them all, and the theme's slots override its
 * defaults.
 */
import { Pressable, StyleSheet, Text, View } from 'react-native';
import type { LocalAttachment } from '../../../clients/chat';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { createStyles } from '../../theme/createStyles';
import { useTheme } from '../../theme/ThemeContext';
import { primitives } from '../../theme/tokens/primitives';
import { RetryBadge } from '../../ui/badges/failureBadges';
import { Reach } from '../../ui/Reach';
import { centred, round } from '../../ui/shapes';
import { finePrint } from '../../ui/textStyles';
import { dimmedWhilePressed, row } from '../look';
import { AttachmentFileUploadProgressIndicator } from '../progress/AttachmentFileUploadProgressIndicator';

export interface ImageUploadInProgressIndicatorProps {
  localId?: string;
  sourceUrl?: string;
}

export interface FileUploadInProgressIndicatorProps extends ImageUploadInProgressIndicatorProps {
  totalBytes?: number | string;
}

export interface FileUploadRetryIndicatorProps {
  onPress: () => void;
}

export interface ImageUploadRetryIndicatorProps {
  onRetryHandler: () => void;
}

/**
 * The reason for a refusal is all that is read, so the rest of the attachment is not asked for.
 */
export type FileUploadNotSupportedIndicatorProps = Pick<LocalAttachment, 'localMetadata'>;

/**
 * Reads a context and is therefore a hook: it has to run in each render of the retry indicators,
 * also where it is called inside their JSX.
 */
const useRetryLabel = () =>
  useTranslationContext().t('messageInput.attachmentUpload.retry.label', 'Retry Upload');

/**
 * The container style stands after the spread, so one passed in with the props would not win.
 */
export function FileUploadInProgressIndicator(props: FileUploadInProgressIndicatorProps) {
  return <AttachmentFileUploadProgressIndicator {...props} containerStyle={useStyles().fileProgress} />;
}

/**
 * Only the label takes presses, with hitSlop widening its area; the error line above it does not.
 * No cause is passed in, so the text is the same for each failure.
 */
export function FileUploadRetryIndicator({ onPress }: FileUploadRetryIndicatorProps) {
  const styles = useStyles();
  const { semantics } = useTheme().theme;
  const { icons } = useComponentsContext();
  const { t } = useTranslationContext();
  return (
    <View style={styles.fileRetry} testID="inline-retry-indicator">
      <View style={styles.errorLine}>
        <icons.Warning fill={semantics.accentError} size={16} testID="retry-upload-progress-indicator" />
        <Text style={styles.errorText}>
          {t('messageInput.attachmentUpload.network.error', 'Network error')}
        </Text>
      </View>
      <Pressable
        hitSlop={primitives.spacingSm}
        onPress={onPress}
        role="button"
        style={(state) => [dimmedWhilePressed(state), styles.retryButton]}
      >
        <Reach x={primitives.spacingSm} />
        <Text style={styles.retryText}>{useRetryLabel()}</Text>
      </Pressable>
    </View>
  );
}

/**
 * A reason of 'size_limit' gives "File too large". Any other reason, or no permission check at
 * all, gives "Not supported".
 */
export function FileUploadNotSupportedIndicator({ localMetadata }: FileUploadNotSupportedIndicatorProps) {
  const styles = useStyles();
  const { semantics } = useTheme().theme;
  const { icons } = useComponentsContext();
  const { t } = useTranslationContext();
  return (
    <View style={styles.fileRefusal} testID="inline-not-supported-indicator">
      <icons.ExclamationCircle fill={semantics.accentError} size={16} />
      <Text style={styles.refusalText}>
        {localMetadata.uploadPermissionCheck?.reason === 'size_limit'
          ? t('messageInput.attachmentUpload.tooLarge.error', 'File too large')
          : t('messageInput.attachmentUpload.notSupported.error', 'Not supported')}
      </Text>
    </View>
  );
}

/**
 * The variant comes last, so props cannot change it.
 */
export function ImageUploadInProgressIndicator(props: ImageUploadInProgressIndicatorProps) {
  const { AttachmentUploadIndicator } = useComponentsContext();
  return <AttachmentUploadIndicator {...props} variant="overlay" />;
}

/**
 * The press area fills its parent, not just the badge. Its aria-label carries the same words that
 * the file's retry line shows as text.
 */
export function ImageUploadRetryIndicator({ onRetryHandler }: ImageUploadRetryIndicatorProps) {
  return (
    <Pressable
      aria-label={useRetryLabel()}
      onPress={onRetryHandler}
      role="button"
      style={useStyles().imageRetry}
      testID="retry-upload-progress-indicator"
    >
      <RetryBadge size="md" />
    </Pressable>
  );
}

/**
 * Offers nothing to press, since a refused picture cannot be tried again, and unlike the file's
 * line it does not tell the reason.
 */
export function ImageUploadNotSupportedIndicator() {
  const { semantics } = useTheme().theme;
  const { icons } = useComponentsContext();
  return (
    <View style={useStyles().imageRefusal} testID="inline-not-supported-indicator">
      <icons.ExclamationCircle fill={semantics.accentError} size={20} />
    </View>
  );
}

/**
 * The picture's retry covers its parent, while the refusal mark sits in the lower corner; 'start'
 * instead of 'left' lets that corner change sides in right-to-left layouts. The retry button has
 * no defaults, only what the theme gives.
 */
const useStyles = createStyles(({ messageComposer: slots, semantics }) => {
  const { fileUploadNotSupportedIndicator: refusal, fileUploadRetryIndicator: retry } = slots;
  return {
    fileProgress: { ...centred, ...slots.fileUploadInProgressIndicator.container },
    fileRetry: { alignItems: 'flex-start', gap: primitives.spacingXxxs, ...retry.container },
    errorLine: { ...row, gap: primitives.spacingXxs, ...retry.networkErrorContainer },
    errorText: { ...finePrint, color: semantics.textSecondary, ...retry.networkErrorText },
    retryButton: retry.retryButton,
    retryText: { ...finePrint, color: semantics.textLink, ...retry.retryText },
    fileRefusal: { ...row, gap: primitives.spacingXxxs, ...refusal.container },
    refusalText: { ...finePrint, color: semantics.textSecondary, ...refusal.notSupportedText },
    imageRetry: { ...StyleSheet.absoluteFill, ...centred, ...slots.imageUploadRetryIndicator.container },
    imageRefusal: {
      ...round,
      backgroundColor: semantics.backgroundCoreElevation0,
      bottom: primitives.spacingXxs,
      position: 'absolute',
      start: primitives.spacingXxs,
      ...slots.imageUploadNotSupportedIndicator.container,
    },
  };
});
