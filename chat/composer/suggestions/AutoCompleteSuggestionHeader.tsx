import { memo } from 'react';
import { Text, View } from 'react-native';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { createStyles } from '../../theme/createStyles';
import { useTheme } from '../../theme/ThemeContext';
import { smallText } from '../../ui/textStyles';
import { suggestionRow } from '../look';
import type { SuggestionKind } from './useSuggestionList';

export interface AutoCompleteSuggestionHeaderProps {
  queryText?: string;
  triggerType?: SuggestionKind;
}

export function CommandsHeader() {
  const styles = useStyles();
  const { t } = useTranslationContext();
  return (
    <View style={styles.container}>
      <Text role="heading" style={styles.title} testID="commands-header-title">
        {t('attachmentPicker.commands.title', 'Instant Commands')}
      </Text>
    </View>
  );
}

export function EmojiHeader({ queryText = '' }: Pick<AutoCompleteSuggestionHeaderProps, 'queryText'>) {
  const styles = useStyles();
  const { semantics } = useTheme().theme;
  const { icons } = useComponentsContext();
  const { t } = useTranslationContext();
  return (
    <View style={styles.container}>
      <icons.Smile pathFill={semantics.accentPrimary} />
      <Text numberOfLines={1} role="heading" style={styles.title} testID="emojis-header-title">
        {t('autoCompleteInput.suggestions.emojis.title', 'Emoji matching "{{query}}"', { query: queryText })}
      </Text>
    </View>
  );
}

export const AutoCompleteSuggestionHeader = memo(function AutoCompleteSuggestionHeader({
  queryText,
  triggerType,
}: AutoCompleteSuggestionHeaderProps) {
  if (triggerType === 'command') return <CommandsHeader />;
  return triggerType === 'emoji' ? <EmojiHeader queryText={queryText} /> : null;
});

AutoCompleteSuggestionHeader.displayName =
  'AutoCompleteSuggestionHeader{messageComposer{suggestions{Header}}}';

const useStyles = createStyles(({ messageComposer: { suggestions }, semantics }) => ({
  container: { ...suggestionRow, minHeight: 36, ...suggestions.header.container },
  title: { ...smallText, color: semantics.textTertiary, ...suggestions.header.title },
}));
