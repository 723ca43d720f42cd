import { memo } from 'react';
import { type StyleProp, Text, type TextStyle, View, type ViewStyle } from 'react-native';
import type { Message } from '../../../clients/chat';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { createStyles } from '../../theme/createStyles';
import { useTheme } from '../../theme/ThemeContext';
import { primitives } from '../../theme/tokens/primitives';
import { strongFinePrint } from '../../ui/textStyles';
import { AttachmentRemoveControl } from '../AttachmentRemoveControl';
import { row, topCorner } from '../look';
import { ReplyMessageView } from './ReplyMessageView';
import { ReplyThumbnail, type ReplyThumbnailProps } from './ReplyThumbnail';

export type ReplyMode = 'edit' | 'reply';

export interface ReplyWithContextProps extends Pick<ReplyThumbnailProps, 'ImageComponent'> {
  /** The shown message is the member's own. */
  isMyMessage: boolean;
  /** Chooses the colours: those of outgoing or of incoming bubbles. */
  isParentMessageMine: boolean;
  /** The message of the bubble that the block stands in. */
  message?: Message;
  mode: ReplyMode;
  /** Adds the control that dismisses the block. */
  onDismiss?: () => void;
  /** The message to show. */
  quotedMessage?: Message | null;
  /** Applied after the theme. */
  styles?: Partial<
    Record<'container' | 'dismissWrapper' | 'leftContainer' | 'rightContainer', StyleProp<ViewStyle>>
  > & { title?: StyleProp<TextStyle> };
}

function useTitle({ isMyMessage, mode, quotedMessage }: ReplyWithContextProps) {
  const { t } = useTranslationContext();
  const name = quotedMessage?.user?.name;
  if (mode === 'edit') return t('message.editMessage.label', 'Edit Message');
  if (isMyMessage) return t('common.you.label', 'You');
  return name ? t('reply.replyTo.title', 'Reply to {{name}}', { name }) : t('message.reply.label', 'Reply');
}

export function ReplyWithContext(props: ReplyWithContextProps) {
  const {
    ImageComponent,
    isParentMessageMine,
    message,
    mode,
    onDismiss,
    quotedMessage,
    styles: given,
  } = props;
  const styles = useStyles();
  const { reply, semantics } = useTheme().theme;
  const title = useTitle(props);
  if (!quotedMessage) return null;

  const isInBubble = Boolean(message?.quoted_message);
  const side = isParentMessageMine ? 'Outgoing' : 'Incoming';
  const backgroundColor = semantics[`chatBg${side}`];
  const borderStartColor = semantics[`chatReplyIndicator${side}`];
  const color = semantics[`chatText${side}`];

  return (
    <View accessibilityRole="text" aria-label={title} style={[!isInBubble && styles.margin, reply.wrapper]}>
      <View
        style={[styles.container, { backgroundColor }, reply.container, given?.container]}
        testID={isInBubble ? 'quoted-message' : 'reply-composer-preview'}
      >
        <View style={[styles.words, { borderStartColor }, reply.leftContainer, given?.leftContainer]}>
          <Text numberOfLines={1} style={[strongFinePrint, { color }, reply.title, given?.title]}>
            {title}
          </Text>
          <ReplyMessageView isMyMessage={isParentMessageMine} message={quotedMessage} />
        </View>
        <View style={[reply.rightContainer, given?.rightContainer]}>
          <ReplyThumbnail attachments={quotedMessage.attachments} ImageComponent={ImageComponent} />
        </View>
      </View>
      {onDismiss && (
        <View style={[topCorner, reply.dismissWrapper, given?.dismissWrapper]}>
          <AttachmentRemoveControl
            accessibilityLabelKey={`reply.${mode === 'edit' ? 'removeEdit' : 'removeReply'}.accessibilityLabel`}
            onPress={() => onDismiss()}
          />
        </View>
      )}
    </View>
  );
}

/** Messages never change in place, so the same record draws the same block. */
export const MemoizedReply = memo(ReplyWithContext);

const useStyles = createStyles(() => ({
  margin: { padding: primitives.spacingXxs },
  container: {
    ...row,
    borderRadius: primitives.radiusLg,
    gap: primitives.spacingXs,
    padding: primitives.spacingXs,
  },
  words: {
    alignItems: 'flex-start',
    alignSelf: 'stretch',
    borderStartWidth: 2,
    flexGrow: 1,
    flexShrink: 1,
    gap: primitives.spacingXxxs,
    justifyContent: 'center',
    paddingStart: primitives.spacingXs,
  },
}));
