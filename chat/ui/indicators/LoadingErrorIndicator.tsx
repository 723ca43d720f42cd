/*
 * Tells the user that a list failed to load and, for lists of a known type, lets a press anywhere
 * on the message try again. The exported component picks the text and hands it to a shared
 * wrapper. The wrapper decides from the presence of a press handler whether it is a button or a
 * plain alert.
 */
import type { PropsWithChildren } from 'react';
import { Text, TouchableOpacity, View } from 'react-native';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { createStyles } from '../../theme/createStyles';
import { primitives } from '../../theme/tokens/primitives';
import { centred } from '../shapes';
import { strongText } from '../textStyles';
import type { ListType } from './listType';

export interface LoadingErrorIndicatorProps {
  /** For an app's own indicator; the kit's does not show it. */
  error?: unknown;
  /**
   * Channels, messages and one thread's replies have their own text and can be pressed. Any other
   * value, `threads` among them, gets the general text without a retry.
   */
  listType?: ListType;
  /** For an app's own indicator. */
  loadNextPage?: () => unknown;
  /**
   * Called without arguments; its result is ignored.
   */
  retry?: () => unknown;
}

/**
 * `onPress` controls three things together: the element, its role and the hint for screen readers.
 * Children stand below the text, inside the area that can be pressed.
 */
function LoadingErrorWrapper({
  children,
  onPress,
  text,
}: PropsWithChildren<{ onPress?: () => void; text: string }>) {
  const styles = useStyles();
  const { t } = useTranslationContext();
  const Frame = onPress ? TouchableOpacity : View;
  // Stays undefined without a handler, and spreading undefined adds no props, so the plain view
  // gets neither a hint nor a handler.
  const action = onPress && {
    accessibilityHint: t('indicators.retryHint.accessibilityLabel', 'Tap to retry'),
    onPress,
  };
  return (
    <Frame {...action} aria-live="assertive" role={onPress ? 'button' : 'alert'} style={styles.container}>
      <Text style={styles.errorText} testID="loading-error">
        {text}
      </Text>
      {children}
    </Frame>
  );
}

export function LoadingErrorIndicator({ listType, retry }: LoadingErrorIndicatorProps) {
  const styles = useStyles();
  const { t } = useTranslationContext();
  // The wrapping function keeps the press event from reaching `retry` and makes a missing `retry`
  // harmless.
  const onPress = () => retry?.();

  switch (listType) {
    // The one case with a visible retry sign; the other two that can be pressed rely on the text
    // and the hint.
    case 'channel':
      return (
        <LoadingErrorWrapper
          onPress={onPress}
          text={t('indicators.loading.channels.error', 'Error loading channel list...')}
        >
          <Text style={styles.retryText}>⟳</Text>
        </LoadingErrorWrapper>
      );
    case 'message':
      return (
        <LoadingErrorWrapper
          onPress={onPress}
          text={t('indicators.loading.messages.error', 'Error loading messages for this channel...')}
        />
      );
    case 'thread':
      return (
        <LoadingErrorWrapper
          onPress={onPress}
          text={t('indicators.loading.replies.error', 'Error loading replies...')}
        />
      );
    // No handler is passed, which turns the wrapper into an alert that does not react to a press.
    default:
      return <LoadingErrorWrapper text={t('indicators.loading.error', 'Error loading')} />;
  }
}

LoadingErrorIndicator.displayName = 'LoadingErrorIndicator{loadingErrorIndicator}';

/**
 * The container fills its parent, so the whole area of a failed list takes the press. Each of the
 * theme's parts is spread last and overrides the defaults above it.
 */
const useStyles = createStyles(({ loadingErrorIndicator, semantics }) => ({
  container: { ...centred, height: '100%', width: '100%', ...loadingErrorIndicator.container },
  errorText: {
    ...strongText,
    color: semantics.accentError,
    paddingVertical: primitives.spacingSm,
    textAlign: 'center',
    ...loadingErrorIndicator.errorText,
  },
  retryText: {
    ...strongText,
    color: semantics.textPrimary,
    fontSize: primitives.typographyFontSizeLg,
    ...loadingErrorIndicator.retryText,
  },
}));
