/*
 * In place of a deleted message stands a bubble with an icon and a short notice, followed by the
 * usual footer. The side and the message come from the props or else the context, while the
 * bubble's colours depend on the context's `isMyMessage`. `groupStyle` is used only to shape the
 * corner, so it has to agree with `alignment`, which places the bubble.
 */
import { Text, View } from 'react-native';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { type MessageContextValue, useMessageContext } from '../../root/contexts/MessageContext';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { createStyles } from '../../theme/createStyles';
import { useTheme } from '../../theme/ThemeContext';
import { components } from '../../theme/tokens/components';
import { primitives } from '../../theme/tokens/primitives';
import { bodyText } from '../../ui/textStyles';
import { META_ICON_SIZE } from '../metaLine';

export interface MessageDeletedProps extends Partial<Pick<MessageContextValue, 'alignment' | 'message'>> {
  /**
   * Passed on to the footer untouched; the bubble itself doesn't use it.
   */
  date?: Date;
  /** The side and the place in the run, such as "left_bottom". */
  groupStyle: string;
}

/** The bubble that stands where a deleted message stood. */
export function MessageDeleted({ date, groupStyle, ...props }: MessageDeletedProps) {
  const styles = useStyles();
  const context = useMessageContext();
  // The context steps in only for undefined, so a null `message` would be kept and reach the
  // footer.
  const { alignment = context.alignment, message = context.message } = props;
  const { icons, MessageFooter } = useComponentsContext();
  const { messageItemView, semantics } = useTheme().theme;
  const { t } = useTranslationContext();
  // "left_bottom" splits into the side 'left' and the place 'bottom'. Any side other than 'left'
  // gets the right tail.
  const [side, place] = groupStyle.split('_');
  const tail = side === 'left' ? styles.leftTail : styles.rightTail;

  // Only the last bubble of a run, or one standing alone, gets the tail corner; 'top' and 'middle'
  // stay evenly round. The theme's `containerInner` comes last and can override colour and corners
  // alike. The footer receives the resolved side and message, so it matches the bubble even when
  // props replace the context.
  return (
    <View style={styles[alignment]} testID="message-deleted">
      <View
        style={[
          styles.bubble,
          context.isMyMessage ? styles.outgoing : styles.incoming,
          (place === 'bottom' || place === 'single') && tail,
          messageItemView.deleted.containerInner,
        ]}
      >
        <icons.CircleBan size={META_ICON_SIZE} stroke={semantics.textSecondary} />
        <Text style={context.isMyMessage ? styles.outgoingText : styles.incomingText}>
          {t('message.deleted.text', 'Message deleted')}
        </Text>
      </View>
      <MessageFooter alignment={alignment} date={date} message={message} />
    </View>
  );
}

MessageDeleted.displayName = 'MessageDeleted{messageItemView{content}}';

/**
 * `left` and `right` are looked up by `alignment`, so their names must match its values. The tails
 * set one corner, which takes precedence over the general `borderRadius` of the bubble. They use
 * start and end, as the alignment does, so corner and bubble switch sides together in
 * right-to-left layouts. Both texts spread `deletedText` last, which lets the theme replace even
 * their colour.
 */
const useStyles = createStyles(({ messageItemView: { deleted }, semantics }) => ({
  left: { alignItems: 'flex-start', flexShrink: 1, ...deleted.container },
  right: { alignItems: 'flex-end', flexShrink: 1, ...deleted.container },
  bubble: {
    alignItems: 'center',
    borderRadius: components.messageBubbleRadiusGroupBottom,
    flexDirection: 'row',
    gap: primitives.spacingXxs,
    paddingHorizontal: primitives.spacingSm,
    paddingVertical: primitives.spacingXs,
  },
  leftTail: { borderBottomStartRadius: components.messageBubbleRadiusTail },
  rightTail: { borderBottomEndRadius: components.messageBubbleRadiusTail },
  incoming: { backgroundColor: semantics.chatBgIncoming },
  outgoing: { backgroundColor: semantics.chatBgOutgoing },
  incomingText: { ...bodyText, color: semantics.chatTextIncoming, ...deleted.deletedText },
  outgoingText: { ...bodyText, color: semantics.chatTextOutgoing, ...deleted.deletedText },
}));
