import { useMemo } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import type { Message } from '../../../clients/chat';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { useMessageContext } from '../../root/contexts/MessageContext';
import { useMessagesContext } from '../../root/contexts/MessagesContext';
import { withInputs } from '../../root/contexts/withInputs';
import { useTranslatedMessage } from '../../root/i18n/translatedMessage';
import { createStyles } from '../../theme/createStyles';
import type { ChatTheme } from '../../theme/defaultTheme';
import { useTheme } from '../../theme/ThemeContext';
import { primitives } from '../../theme/tokens/primitives';
import { Box } from '../../ui/box/Box';
import { type RenderTextParams, renderText } from './renderText';

interface TextInputs extends Omit<RenderTextParams, 'onLink' | 'semantics'> {
  hasInteractiveAccessibilityContent: boolean;
  message: Message;
  /** The text stands in the long-press overlay; only an app's own `MessageText` can make use of that. */
  messageOverlay?: boolean;
  styles?: { textContainer?: StyleProp<ViewStyle> };
}

/** Whatever is absent is taken from the contexts. */
export type MessageTextContainerProps = Partial<TextInputs>;

/** What an app's own `MessageText` is handed. */
export interface MessageTextProps extends TextInputs {
  renderText: typeof renderText;
  theme: ReturnType<typeof useTheme>;
}

function useTextInputs(props: MessageTextContainerProps): TextInputs {
  const {
    hasInteractiveAccessibilityContent,
    isMyMessage,
    message,
    onLongPress,
    onlyEmojis,
    onPress,
    preventPress,
  } = useMessageContext();
  const { markdownRules, messageTextNumberOfLines } = useMessagesContext();
  const context = {
    hasInteractiveAccessibilityContent,
    isMyMessage,
    markdownRules,
    message,
    messageTextNumberOfLines,
    onLongPress,
    onlyEmojis,
    onPress,
    preventPress,
  };
  return withInputs(context, props);
}

/** For most messages this is the theme's own record, so that they share one style table. */
function useMarkdownStyles(
  { messageItemView: { content } }: ChatTheme,
  { markdownStyles, onlyEmojis }: TextInputs,
) {
  return useMemo(() => {
    if (!markdownStyles && !onlyEmojis) return content.markdown;
    return {
      ...content.markdown,
      ...markdownStyles,
      ...(onlyEmojis && content.textContainer.onlyEmojiMarkdown),
    };
  }, [content, markdownStyles, onlyEmojis]);
}

/** The text block of a bubble, in the user's language where the message has a translation. */
export function MessageTextContainer(props: MessageTextContainerProps) {
  const styles = useStyles();
  const themed = useTheme();
  const { MessageText } = useComponentsContext();
  const inputs = useTextInputs(props);
  const message = useTranslatedMessage(inputs.message);
  const markdownStyles = useMarkdownStyles(themed.theme, inputs);
  if (!inputs.message.text) return null;

  return (
    <Box
      {...(inputs.hasInteractiveAccessibilityContent && { accessibilityRole: 'text', accessible: true })}
      // A browser that translates the page swaps the words for its own, and React fails when it changes them in place.
      key={inputs.isPassing ? undefined : message.text}
      style={[styles.container, inputs.styles?.textContainer]}
      testID="message-text-container"
    >
      {MessageText ? (
        <MessageText {...inputs} renderText={renderText} theme={themed} />
      ) : (
        renderText({ ...inputs, markdownStyles, message, semantics: themed.theme.semantics })
      )}
    </Box>
  );
}

MessageTextContainer.displayName = 'MessageTextContainer{messageItemView{content}}';

const useStyles = createStyles(({ messageItemView: { content } }) => {
  const { onlyEmojiMarkdown: _, ...slot } = content.textContainer;
  return { container: { maxWidth: 256, paddingHorizontal: primitives.spacingXxs, ...slot } };
});
