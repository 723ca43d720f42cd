import { View } from 'react-native';
import type { UnreadSnapshot } from '../../../clients/chat';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { useChannelContext } from '../../root/contexts/ChannelContext';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { useStateStore } from '../../root/useStateStore';
import { createStyles } from '../../theme/createStyles';
import { shadowOf } from '../../theme/shadowOf';
import { primitives } from '../../theme/tokens/primitives';
import { Button } from '../../ui/button/Button';
import { useJumpToFirstUnread } from '../useJumpToFirstUnread';

export interface UnreadMessagesNotificationProps {
  markRead?: () => void;
  /** Runs in place of `markRead`. */
  onCloseHandler?: () => unknown;
  /** Runs in place of the jump. */
  onPressHandler?: () => unknown;
}

const selectCount = ({ unreadCount }: UnreadSnapshot) => unreadCount;

/** Offers the way to the first unread message. The list decides when it is shown. */
export function UnreadMessagesNotification({
  markRead,
  onCloseHandler = markRead,
  onPressHandler,
}: UnreadMessagesNotificationProps) {
  const styles = useStyles();
  const { t } = useTranslationContext();
  const { icons } = useComponentsContext();
  const { channel } = useChannelContext();
  const jumpToFirstUnread = useJumpToFirstUnread('UnreadMessagesNotification');
  const count = useStateStore(channel.messagePaginator.unreadStateSnapshot, selectCount);
  const label = count
    ? t('messageList.unreadMessages.withCount.label', '{{count}} unread', { count })
    : t('messageList.unreadMessages.label', 'Unread Messages');

  return (
    <View style={styles.container} testID="unread-messages-notification">
      <View style={styles.jump}>
        <Button
          label={label}
          LeadingIcon={icons.ArrowUp}
          onPress={() => (onPressHandler ? onPressHandler() : jumpToFirstUnread(channel))}
          size="md"
          style={styles.hugging}
          testID="unread-messages-notification-button"
          type="ghost"
          variant="secondary"
        />
      </View>
      <View style={styles.dismiss}>
        <Button
          accessibilityLabelKey="messageList.dismissUnread.accessibilityLabel"
          iconOnly
          LeadingIcon={icons.NewClose}
          onPress={() => onCloseHandler?.()}
          size="md"
          testID="unread-messages-notification-dismiss-button"
          type="ghost"
          variant="secondary"
        />
      </View>
    </View>
  );
}

const useStyles = createStyles(({ messageList: { unreadMessagesNotification: slots }, semantics }) => ({
  container: {
    ...shadowOf(primitives.lightElevation1),
    alignSelf: 'center',
    backgroundColor: semantics.backgroundCoreElevation1,
    borderColor: semantics.borderCoreDefault,
    borderRadius: primitives.radiusMax,
    borderWidth: 1,
    flexDirection: 'row',
    ...slots.container,
  },
  dismiss: { borderColor: semantics.borderCoreDefault, borderStartWidth: 1, ...slots.rightButtonContainer },
  hugging: { width: 'auto' },
  jump: { flexShrink: 1, ...slots.leftButtonContainer },
}));
