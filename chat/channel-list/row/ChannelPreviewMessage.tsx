/*
 * Chooses what the lower line of a row shows. The candidates are tried in a fixed order and the
 * first that applies is drawn: people typing, a draft, the remark that there are no messages, a
 * poll label, a failed message, and last the message itself with its delivery status. The hooks
 * all run before the first return, because React needs the same hooks on each draw.
 */
import { Text } from 'react-native';
import { type ChatChannel, type Message, MessageStatusTypes } from '../../../clients/chat';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { createStyles } from '../../theme/createStyles';
import { useTheme } from '../../theme/ThemeContext';
import { ErrorBadge } from '../../ui/badges/failureBadges';
import { Box } from '../../ui/box/Box';
import { useChannelTypingState } from './ChannelPreviewTypingIndicator';
import { LINE_ICON_SIZE, lineText, prefixText, shrinkingLine } from './look';
import { useChannelPreviewDraftMessage } from './useChannelPreviewDraftMessage';
import { useChannelPreviewPollLabel } from './useChannelPreviewPollLabel';

export interface ChannelPreviewMessageProps {
  channel: ChatChannel;
  lastMessage?: Message;
}

/**
 * `kind` is also the key of the style, so a new kind needs an entry of that name in `useStyles`.
 */
function Remark({ kind, text }: { kind: 'errorText' | 'noMessages' | 'pollLabel'; text: string }) {
  return (
    <Text numberOfLines={1} style={useStyles()[kind]} testID="channel-preview-message">
      {text}
    </Text>
  );
}

function LatestVote({ label }: { label: string }) {
  const { icons } = useComponentsContext();
  return (
    <Box style={useStyles().container}>
      <icons.PollIcon size={LINE_ICON_SIZE} stroke={useTheme().theme.semantics.textSecondary} />
      <Remark kind="pollLabel" text={label} />
    </Box>
  );
}

/** The lower line of a row: what matters most about the channel at this moment. */
export function ChannelPreviewMessage({ channel, lastMessage }: ChannelPreviewMessageProps) {
  const styles = useStyles();
  const { t } = useTranslationContext();
  const slots = useComponentsContext();
  const { usersTyping } = useChannelTypingState({ channel });
  const draft = useChannelPreviewDraftMessage({ channel });
  // The hook can't be skipped for a message without a poll, so it gets an empty id then.
  const pollLabel = useChannelPreviewPollLabel({ pollId: lastMessage?.poll_id ?? '' });

  if (usersTyping.length > 0) {
    return <slots.ChannelPreviewTypingIndicator channel={channel} usersTyping={usersTyping} />;
  }
  // Comes before the check for a last message, so a draft shows in a channel that is still empty
  // too.
  if (draft) {
    return (
      <Box style={styles.container}>
        <Text style={styles.draftText}>{`${t('common.draft.label', 'Draft')}:`}</Text>
        <slots.ChannelPreviewLastMessage message={draft} />
      </Box>
    );
  }
  // From here on `lastMessage` is set, which the branches below rely on.
  if (!lastMessage) {
    return <Remark kind="noMessages" text={t('channelPreview.noMessages.text', 'No messages yet')} />;
  }
  // A poll label wins over the failure remark and also leaves out the delivery status.
  if (pollLabel) return <LatestVote label={pollLabel} />;
  if (lastMessage.status === MessageStatusTypes.FAILED || lastMessage.type === 'error') {
    return (
      <Box style={styles.container}>
        <ErrorBadge size="xs" />
        <Remark kind="errorText" text={t('channelPreview.messageFailed.error', 'Message failed to send')} />
      </Box>
    );
  }
  return (
    <Box style={styles.container}>
      <slots.ChannelPreviewMessageDeliveryStatus channel={channel} message={lastMessage} />
      <slots.ChannelPreviewLastMessage message={lastMessage} />
    </Box>
  );
}

/**
 * `pollLabel` and `noMessages` share the theme's `subtitle`, but only `pollLabel` takes its colour
 * from there: `noMessages` sets its own after the spread.
 */
const useStyles = createStyles(({ channelPreview: { message }, semantics }) => ({
  container: { ...shrinkingLine, ...message.container },
  draftText: {
    ...prefixText,
    color: semantics.accentPrimary,
    includeFontPadding: false,
    ...message.draftText,
  },
  errorText: { ...lineText, color: semantics.accentError, ...message.errorText },
  pollLabel: { ...lineText, color: semantics.textSecondary, ...message.subtitle },
  noMessages: { ...lineText, ...message.subtitle, color: semantics.textTertiary },
}));
