/*
 * Shows the quoted message inside a bubble and routes a press on it through the message's own
 * `onPress`, with the jump as the default action. Colours follow the side that the message is on.
 * Nothing is drawn when the message quotes none.
 */
import { useMemo } from 'react';
import { type GestureResponderEvent, Pressable } from 'react-native';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import type { MessageContextValue } from '../../root/contexts/MessageContext';
import { createStyles } from '../../theme/createStyles';
import { useTheme } from '../../theme/ThemeContext';
import { primitives } from '../../theme/tokens/primitives';
import { getContentPressProps } from './contentPressProps';

/**
 * A preferred width, capped by `maxWidth`: where the parent is only 200 wide, the quote takes 200.
 */
const QUOTE_WIDTH = 256;

/** The message that this one answers. A press goes to it. */
export function QuotedReply({ content }: { content: MessageContextValue }) {
  const { goToMessage, isMyMessage, message, onPress, preventPress } = content;
  const { Reply } = useComponentsContext();
  const { semantics } = useTheme().theme;
  const styles = useStyles();
  // The styles keep their identity until the side or the theme changes.
  const replyStyles = useMemo(
    () => ({
      container: {
        backgroundColor: isMyMessage
          ? semantics.chatBgAttachmentOutgoing
          : semantics.chatBgAttachmentIncoming,
        maxWidth: '100%' as const,
        width: QUOTE_WIDTH,
        paddingStart: primitives.spacingSm,
      },
      leftContainer: {
        borderStartColor: isMyMessage
          ? semantics.chatReplyIndicatorOutgoing
          : semantics.chatReplyIndicatorIncoming,
      },
    }),
    [isMyMessage, semantics],
  );

  const quoted = message.quoted_message;
  // This return must stay below the hooks, since React needs the same hooks in the same order on
  // every render.
  if (!quoted) return null;

  // Passing the jump as `defaultHandler` lets the receiver of the press decide whether it runs.
  const jump = (event: GestureResponderEvent) =>
    onPress({ defaultHandler: () => goToMessage?.(quoted.id, quoted), emitter: 'messageContent', event });

  // `onPress` follows the spread and so replaces the plain bubble press, while long press and
  // press-in stay as they were. Without `goToMessage` the whole area is disabled, long press
  // included.
  return (
    <Pressable
      {...getContentPressProps(content)}
      disabled={!goToMessage || preventPress}
      onPress={jump}
      style={styles.quote}
      testID="quoted-reply"
    >
      <Reply mode="reply" quotedMessage={quoted} styles={replyStyles} />
    </Pressable>
  );
}

const useStyles = createStyles(({ messageItemView }) => ({
  quote: { alignSelf: 'center', maxWidth: '100%', ...messageItemView.content.replyContainer },
}));
