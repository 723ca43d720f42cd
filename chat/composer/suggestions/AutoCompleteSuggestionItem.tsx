import { memo } from 'react';
import { Pressable, Text, View } from 'react-native';
import type { Command, EmojiSuggestion, MentionSuggestion, Suggestion } from '../../../clients/chat';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { useMessageComposer } from '../../root/contexts/MessageComposerContext';
import { createStyles } from '../../theme/createStyles';
import { useTheme } from '../../theme/ThemeContext';
import { bodyText } from '../../ui/textStyles';
import { reportTyping } from '../input/TypingReporter';
import { dimmedWhilePressed, suggestionRow } from '../look';
import { CommandSuggestionItem } from './CommandSuggestionItem';
import type { SuggestionKind } from './useSuggestionList';

export interface AutoCompleteSuggestionItemProps {
  itemProps: Suggestion;
  triggerType?: SuggestionKind;
}

export const AutoCompleteSuggestionItem = memo(function AutoCompleteSuggestionItem({
  itemProps,
  triggerType,
}: AutoCompleteSuggestionItemProps) {
  const { item } = useTheme().theme.messageComposer.suggestions;
  const { MentionSuggestionItem } = useComponentsContext();
  const { textComposer } = useMessageComposer();

  function choose() {
    reportTyping(textComposer);
    return textComposer.handleSelect(itemProps);
  }

  return (
    <Pressable
      onPress={choose}
      role="menuitem"
      style={(state) => [dimmedWhilePressed(state), item]}
      testID="suggestion-item"
    >
      {triggerType === 'mention' && <MentionSuggestionItem {...(itemProps as MentionSuggestion)} />}
      {triggerType === 'emoji' && <EmojiSuggestionItem {...(itemProps as EmojiSuggestion)} />}
      {triggerType === 'command' && <CommandSuggestionItem {...(itemProps as Command)} />}
    </Pressable>
  );
});

export function EmojiSuggestionItem({ name, native }: Pick<EmojiSuggestion, 'name' | 'native'>) {
  const styles = useStyles();
  return (
    <View style={styles.container}>
      <Text style={styles.text} testID="emojis-item-unicode">
        {native}
      </Text>
      <Text numberOfLines={1} style={styles.text} testID="emojis-item-name">
        {` ${name}`}
      </Text>
    </View>
  );
}

const useStyles = createStyles(({ messageComposer: { suggestions }, semantics }) => ({
  container: { ...suggestionRow, ...suggestions.emoji.container },
  text: { ...bodyText, color: semantics.textPrimary, ...suggestions.emoji.text },
}));
