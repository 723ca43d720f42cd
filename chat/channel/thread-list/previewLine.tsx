/*
 * Provides the two halves of a row's preview line: the sender prefix, and the text with its icon.
 * The text half looks for a draft in the row's context and prefers it to the message it is given.
 * The prefix half only adds this row's icon size and styles to the `MessagePrefix` that the
 * channel list has too.
 */
import { Text, View } from 'react-native';
import type { Message } from '../../../clients/chat';
import {
  type ChannelMessagePreviewDeliveryStatusProps,
  MessagePrefix,
} from '../../channel-list/row/ChannelMessagePreviewDeliveryStatus';
import { line, senderLimits, shrinkingLine } from '../../channel-list/row/look';
import { useThreadListItemContext } from '../../root/contexts/ThreadListItemContext';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { useMessagePreviewIcon, useMessagePreviewText } from '../../root/message-preview/useMessagePreview';
import { createStyles } from '../../theme/createStyles';
import { useTheme } from '../../theme/ThemeContext';
import { bodyText, strongText } from '../../ui/textStyles';

export interface ThreadListItemMessagePreviewProps {
  /**
   * Missing while the thread has no parent message; a draft can still be shown then.
   */
  message?: Message;
}

export type ThreadMessagePreviewDeliveryStatusProps = ChannelMessagePreviewDeliveryStatusProps;

const ICON_SIZE = 20;

/** The row's draft in one line, or else the message. */
export function ThreadListItemMessagePreview({ message }: ThreadListItemMessagePreviewProps) {
  const styles = usePreviewStyles();
  const { textPrimary } = useTheme().theme.semantics;
  const { t } = useTranslationContext();
  const { draftMessage } = useThreadListItemContext();
  // One object feeds both hooks, so icon and text belong to the same message. With a parent `Hers`
  // and a draft `Half a thought`, both describe the draft.
  const shown = { message: draftMessage ?? message };
  const Icon = useMessagePreviewIcon(shown);
  const text = useMessagePreviewText(shown);
  return (
    <View style={styles.container}>
      {draftMessage && <Text style={styles.draft}>{`${t('common.draft.label', 'Draft')}:`}</Text>}
      {Icon && <Icon size={ICON_SIZE} stroke={textPrimary} />}
      <Text numberOfLines={1} style={styles.subtitle}>
        {text}
      </Text>
    </View>
  );
}

/** Who began the thread; for an own message also how far it got. */
export function ThreadMessagePreviewDeliveryStatus(props: ThreadMessagePreviewDeliveryStatusProps) {
  // `iconSize` and `styles` stand after the spread, so properties from outside cannot replace
  // them.
  return <MessagePrefix {...props} iconSize={ICON_SIZE} styles={usePrefixStyles()} />;
}

/**
 * In a narrow row only the subtitle shrinks, down to one cut-off line, while the draft label keeps
 * its full width.
 */
const usePreviewStyles = createStyles(({ semantics, threadListItem: { messagePreview: slots } }) => ({
  container: { ...shrinkingLine, ...slots.container },
  draft: { ...strongText, color: semantics.accentPrimary, flexShrink: 0, ...slots.draftText },
  subtitle: { ...bodyText, color: semantics.textPrimary, flexShrink: 1, ...slots.subtitle },
}));

/**
 * The three keys are the ones `MessagePrefix` gets its styles by. `senderLimits` applies to the
 * username alone, not to the other text.
 */
const usePrefixStyles = createStyles(
  ({ semantics, threadListItem: { messagePreviewDeliveryStatus: slots } }) => ({
    container: { ...line, ...slots.container },
    text: { ...strongText, color: semantics.textSecondary, ...slots.text },
    username: { ...strongText, ...senderLimits, color: semantics.textSecondary, ...slots.username },
  }),
);
