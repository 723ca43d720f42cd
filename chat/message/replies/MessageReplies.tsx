/*
 * A message with replies gets a link made of a connector line, the pictures of those who replied
 * and a label with the count. Values come from the message and translation contexts combined with
 * the props, and nothing is drawn without replies. The link doesn't open the thread itself: it
 * hands `onOpenThread` to the press handlers as their default action, and they decide whether to
 * run it.
 */
import { Pressable, Text, View } from 'react-native';
import { isRightToLeft } from '../../../platform';
import { repliesLabel } from '../../channel/thread/repliesLabel';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { type MessageContextValue, useMessageContext } from '../../root/contexts/MessageContext';
import { withInputs } from '../../root/contexts/withInputs';
import { type TranslationContextValue, useTranslationContext } from '../../root/i18n/TranslationContext';
import { useTheme } from '../../theme/ThemeContext';
import { primitives } from '../../theme/tokens/primitives';
import { strongFinePrint } from '../../ui/textStyles';
import { createLiftableStyles } from '../overlayStyles';

/**
 * All are optional, since the contexts supply what a caller leaves out.
 */
export type MessageRepliesProps = Partial<
  Pick<
    MessageContextValue,
    | 'alignment'
    | 'isMyMessage'
    | 'message'
    | 'onLongPress'
    | 'onOpenThread'
    | 'onPress'
    | 'onPressIn'
    | 'preventPress'
  > &
    Pick<TranslationContextValue, 't'>
>;

/**
 * Sent with every press event, so a shared handler can tell this link from other sources such as
 * 'reactionList'.
 */
const emitter = 'messageReplies';

/** The link under a bubble that counts the replies in its thread and opens it. */
export function MessageReplies(props: MessageRepliesProps) {
  const styles = useStyles();
  const { MessageRepliesAvatars } = useComponentsContext();
  const { t } = withInputs(useTranslationContext(), props);
  const { alignment, isMyMessage, message, onLongPress, onOpenThread, onPress, onPressIn, preventPress } =
    withInputs(useMessageContext(), props);
  const replyCount = message.reply_count;
  // Covers a missing count as well as zero. It has to follow the hooks above, which must run on
  // each render.
  if (!replyCount) return null;

  const label = repliesLabel(t, replyCount);
  // `alignment` names a side as seen in left-to-right text, and the layout mirrors in
  // right-to-left. There 'left' compares true with true and gives false, so the line for the other
  // side is drawn; 'right' gives true.
  const isOnTheLeft = (alignment === 'left') !== isRightToLeft();
  const connector = <Connector isMyMessage={isMyMessage} isOnTheLeft={isOnTheLeft} />;

  // The connector comes first or last in the row by `alignment` alone, because the row is mirrored
  // by the platform. A long press carries no default action, unlike the other two. If `onPress` is
  // missing, pressing does nothing.
  return (
    <View style={styles.container}>
      {alignment === 'left' && connector}
      <Pressable
        accessibilityHint={t('message.replies.viewHint.accessibilityLabel', 'Double tap to view thread')}
        aria-label={label}
        disabled={preventPress}
        onLongPress={(event) => onLongPress?.({ emitter, event })}
        onPress={(event) => onPress?.({ defaultHandler: onOpenThread, emitter, event })}
        onPressIn={(event) => onPressIn?.({ defaultHandler: onOpenThread, emitter, event })}
        role="button"
        style={isOnTheLeft ? styles.link : styles.reversedLink}
        testID="message-replies"
      >
        <MessageRepliesAvatars message={message} />
        <Text style={styles.label}>{label}</Text>
      </Pressable>
      {alignment === 'right' && connector}
    </View>
  );
}

MessageReplies.displayName = 'MessageReplies{messageItemView{replies}}';

function Connector({ isMyMessage, isOnTheLeft }: { isMyMessage: boolean; isOnTheLeft: boolean }) {
  const { icons } = useComponentsContext();
  const { semantics } = useTheme().theme;
  // The two icons are mirror images in use: the choice follows the visible side, while the colour
  // follows whose message it is.
  const Line = isOnTheLeft ? icons.ReplyConnectorLeft : icons.ReplyConnectorRight;
  const color = isMyMessage ? semantics.chatThreadConnectorOutgoing : semantics.chatThreadConnectorIncoming;
  return <Line height={48} stroke={color} width={16} />;
}

/**
 * The link colour passes through `ink`, which these liftable styles supply, so it must not be set
 * directly. The negative top margin pulls the row up towards the bubble, where the connector
 * starts.
 */
const useStyles = createLiftableStyles(({ messageItemView: { replies }, semantics }, ink) => {
  const row = { alignItems: 'center', flexDirection: 'row', gap: primitives.spacingXs } as const;
  return {
    container: { ...row, marginTop: -primitives.spacingMd, ...replies.container },
    link: { ...row, alignSelf: 'flex-end', ...replies.content },
    reversedLink: { ...row, alignSelf: 'flex-end', flexDirection: 'row-reverse', ...replies.content },
    label: {
      ...strongFinePrint,
      color: ink(semantics.textLink),
      fontSize: primitives.typographyFontSizeSm,
      ...replies.messageRepliesText,
    },
  };
});
