/*
 * Turns the AI state of a channel into a short text, then shows that text and, if the app asked
 * for it, has it announced. The state comes from the given channel or else from the screen's, and
 * a state without a text leaves nothing on the screen.
 */
import { useContext } from 'react';
import { Text, View } from 'react-native';
import type { AIState, ChatChannel } from '../../../clients/chat';
import { useAccessibilityContext } from '../../root/accessibility/AccessibilityContext';
import { useAnnounceOnStateChange } from '../../root/accessibility/useAnnounceOnStateChange';
import { ChannelContext } from '../../root/contexts/ChannelContext';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { createStyles } from '../../theme/createStyles';
import { primitives } from '../../theme/tokens/primitives';
import { strongText } from '../../ui/textStyles';
import { AIStates, useAIState } from './useAIState';

export interface AITypingIndicatorViewProps {
  /** By default that of the screen. */
  channel?: ChatChannel;
}

/** Says that an AI is at work on an answer. The kit leaves it to the app where that is shown. */
export function AITypingIndicatorView({ channel }: AITypingIndicatorViewProps) {
  const styles = useStyles();
  const { t } = useTranslationContext();
  const { announceTypingIndicator, enabled } = useAccessibilityContext();
  const screen = useContext(ChannelContext);
  // Partial on purpose: a state missing here, such as idle, looks up as `undefined`, and that is
  // what hides the view below.
  const texts: Partial<Record<AIState, string>> = {
    [AIStates.Thinking]: t('aiTypingIndicator.thinking.label', 'Thinking...'),
    [AIStates.Generating]: t('aiTypingIndicator.generating.label', 'Generating...'),
  };
  const text = texts[useAIState(channel ?? screen.channel).aiState];
  // Has to run before the early return, both for the order of hooks and so that it is told when
  // the text goes away.
  useAnnounceOnStateChange(announceTypingIndicator ? text : undefined);
  if (!text) return null;

  // The view is a live region only if accessibility and `announceTypingIndicator` are both on.
  // With either off, `aria-live` is left out and the text is merely drawn.
  return (
    <View
      accessibilityRole="text"
      aria-live={enabled && announceTypingIndicator ? 'polite' : undefined}
      style={styles.container}
    >
      <Text style={styles.text}>{text}</Text>
    </View>
  );
}

AITypingIndicatorView.displayName = 'AITypingIndicatorView{messageItemView{content}}';

const useStyles = createStyles(({ aiTypingIndicatorView: slot, semantics }) => ({
  container: {
    backgroundColor: semantics.backgroundCoreSurfaceDefault,
    paddingHorizontal: primitives.spacingMd,
    paddingVertical: primitives.spacingLg,
    ...slot.container,
  },
  text: { ...strongText, color: semantics.textPrimary, ...slot.text },
}));
