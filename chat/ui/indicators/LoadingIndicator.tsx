/*
 * Shows a spinner with an optional line of text while a list loads. The text is the caller's if
 * there is one, else it follows from the list type, and it may be absent altogether. The container
 * is announced politely as progress, so a screen reader is not interrupted.
 */
import { Text, View } from 'react-native';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { createStyles } from '../../theme/createStyles';
import { primitives } from '../../theme/tokens/primitives';
import { centred } from '../shapes';
import { strongText } from '../textStyles';
import type { ListType } from './listType';
import { Spinner } from './Spinner';

export interface LoadingIndicatorProps {
  listType?: ListType;
  /** Replaces the text of the list type. */
  loadingText?: string;
}

/**
 * Undefined for `threads`, which shows the spinner alone. A single `thread`, `default` and a
 * missing type share the general text.
 */
function useListText(listType?: ListType) {
  const { t } = useTranslationContext();
  if (listType === 'channel') return t('indicators.loading.channels.text', 'Loading channels...');
  if (listType === 'message') return t('indicators.loading.messages.text', 'Loading messages...');
  return listType === 'threads' ? undefined : t('common.loading.text', 'Loading...');
}

export function LoadingIndicator({ listType, loadingText }: LoadingIndicatorProps) {
  const styles = useStyles();
  const listText = useListText(listType);
  // An empty `loadingText` counts as none and gives way to the text of the list type.
  const text = loadingText || listText;
  return (
    <View aria-live="polite" role="progressbar" style={styles.container}>
      <Spinner height={20} width={20} />
      {text ? (
        <Text style={styles.text} testID="loading">
          {text}
        </Text>
      ) : null}
    </View>
  );
}

LoadingIndicator.displayName = 'LoadingIndicator{loadingIndicator}';

const useStyles = createStyles(({ loadingIndicator, semantics }) => ({
  container: { ...centred, flex: 1, ...loadingIndicator.container },
  text: {
    ...strongText,
    color: semantics.textPrimary,
    marginTop: primitives.spacingSm,
    ...loadingIndicator.loadingText,
  },
}));
