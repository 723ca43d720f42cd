/*
 * Draws one row from the context that `ThreadListItem` fills: the last replier's avatar, the
 * chat's name, a preview line, a line about the replies and the unread badge. A press hands the
 * thread to `onThreadSelect` from the list's context. The two parts of the preview come from the
 * registry, so an app can replace them singly. A deletion shows in two places: its date takes the
 * place of the last reply's, and the badge goes.
 */
import { Pressable, Text, View } from 'react-native';
import { line } from '../../channel-list/row/look';
import { useChannelPreviewDisplayName } from '../../channel-list/useChannelPreviewDisplayName';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { useThreadListItemContext } from '../../root/contexts/ThreadListItemContext';
import { useThreadsContext } from '../../root/contexts/ThreadsContext';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { createStyles } from '../../theme/createStyles';
import { primitives } from '../../theme/tokens/primitives';
import { UserAvatarStack } from '../../ui/avatar/AvatarStack';
import { UserAvatar } from '../../ui/avatar/UserAvatar';
import { BadgeNotification } from '../../ui/badges/BadgeNotification';
import { useChannelPreviewDisplayPresence } from '../../ui/channel-state/useChannelPreviewDisplayPresence';
import { smallText } from '../../ui/textStyles';
import { repliesLabel } from '../thread/repliesLabel';

/**
 * Stands only when there is a draft or a last reply. The reply is just a condition here, because
 * the text shown is the parent's. With a draft the sender prefix is left out, so a row reads
 * `Draft:Half a thought` and not `You:` before it.
 */
function PreviewLine() {
  const styles = useStyles();
  const { ThreadListItemMessagePreview, ThreadMessagePreviewDeliveryStatus } = useComponentsContext();
  const { channel, draftMessage, lastReply, parentMessage } = useThreadListItemContext();
  if (!draftMessage && !lastReply) return null;
  return (
    <View style={styles.preview}>
      {!draftMessage && parentMessage && (
        <ThreadMessagePreviewDeliveryStatus channel={channel} message={parentMessage} />
      )}
      <ThreadListItemMessagePreview message={parentMessage} />
    </View>
  );
}

/**
 * Shows at most three participants, and an empty stack while the parent is missing. The date falls
 * back with `??`, so the last reply's date shows only if `deletedAtDateString` is null or
 * undefined.
 */
function RepliesLine() {
  const styles = useStyles();
  const { t } = useTranslationContext();
  const { dateString, deletedAtDateString, parentMessage } = useThreadListItemContext();
  return (
    <View style={styles.lowerRow}>
      <UserAvatarStack
        avatarSize="sm"
        maxVisible={3}
        overlap={0.4}
        users={parentMessage?.thread_participants ?? []}
      />
      <Text style={styles.replies}>{repliesLabel(t, parentMessage?.reply_count)}</Text>
      <Text numberOfLines={1} style={styles.date}>
        {deletedAtDateString ?? dateString}
      </Text>
    </View>
  );
}

/** A row of the thread list. */
export function ThreadListItemComponent() {
  const styles = useStyles();
  // The callback is optional. Without it a press changes the row's look and does nothing else.
  const { onThreadSelect } = useThreadsContext();
  const { channel, deletedAtDateString, lastReply, ownUnreadMessageCount, thread } =
    useThreadListItemContext();
  // The fallback to `N/A` uses `||`, so it covers an empty name as well as a missing one.
  const name = useChannelPreviewDisplayName(channel);
  const isOnline = useChannelPreviewDisplayPresence(channel);

  // The outer view carries the border and a small padding, so the pressed background with its
  // round corners stays inside the line between two rows. `styles.container` comes after
  // `styles.pressed`, so a background from the theme's `container` slot holds during a press too.
  return (
    <View style={styles.wrapper}>
      <Pressable
        onPress={() => onThreadSelect?.(thread)}
        role="button"
        style={({ pressed }) => [pressed && styles.pressed, styles.container]}
        testID="thread-list-item"
      >
        {lastReply?.user && (
          <UserAvatar showBorder showOnlineIndicator={isOnline} size="xl" user={lastReply.user} />
        )}
        <View style={styles.content}>
          <Text numberOfLines={1} style={styles.channelName}>
            {name || 'N/A'}
          </Text>
          <PreviewLine />
          <RepliesLine />
        </View>
        {ownUnreadMessageCount > 0 && !deletedAtDateString && (
          <View style={styles.unread}>
            <BadgeNotification
              count={ownUnreadMessageCount}
              size="sm"
              testID="thread-unread-count"
              type="primary"
            />
          </View>
        )}
      </Pressable>
    </View>
  );
}

const { radiusLg, spacingSm, spacingXs, spacingXxs, typographyFontWeightSemiBold } = primitives;
/**
 * Shared by the chat's name and the count of replies, which differ only in colour and placing.
 */
const label = { ...smallText, fontWeight: typographyFontWeightSemiBold } as const;

/**
 * A theme slot is spread last in its style, so the theme wins over the values above it. A default
 * placed after the spread could no longer be changed by a theme.
 */
const useStyles = createStyles(({ semantics, threadListItem: slots }) => ({
  // No wider than its text, which a browser would align by its script and not by the layout's direction.
  channelName: {
    ...label,
    alignSelf: 'flex-start',
    color: semantics.textTertiary,
    maxWidth: '100%',
    ...slots.channelName,
  },
  container: {
    alignItems: 'flex-start',
    borderRadius: radiusLg,
    flexDirection: 'row',
    gap: spacingSm,
    padding: spacingSm,
    ...slots.container,
  },
  content: { flex: 1, gap: spacingXs, ...slots.content },
  date: { ...smallText, color: semantics.textTertiary, flexShrink: 1, ...slots.dateText },
  lowerRow: { ...line, gap: spacingXs, ...slots.lowerRow },
  pressed: { backgroundColor: semantics.backgroundUtilityPressed },
  preview: { ...line, ...slots.previewMessageContainer },
  replies: { ...label, color: semantics.textLink, ...slots.messageRepliesText },
  unread: { ...slots.unreadBubbleWrapper },
  wrapper: {
    borderBottomColor: semantics.borderCoreSubtle,
    borderBottomWidth: 1,
    padding: spacingXxs,
    ...slots.wrapper,
  },
}));
