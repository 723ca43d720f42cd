/*
 * Draws what stands before a message preview: "You:" with a delivery mark for the user's own
 * message, or the sender's name for someone else's. `MessagePrefix` picks the branch by comparing
 * the author's id with the client's user id. For an own message `useMark` boils the message and
 * channel state down to one key, and `MARKS` turns that key into an icon, a spoken label and a
 * theme slot. Icon size and styles come in as props, so the same logic can serve another look; the
 * channel row's version fills in its own.
 */
import { Text, type TextStyle, type ViewStyle } from 'react-native';
import { type ChatChannel, type Message, MessageStatusTypes } from '../../../clients/chat';
import { CompositeAccessibilityProbe } from '../../root/accessibility/CompositeAccessibilityProbe';
import { useA11yLabel } from '../../root/accessibility/useA11yLabel';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { useChatContext } from '../../root/contexts/ChatContext';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import {
  MessageDeliveryStatus,
  useMessageDeliveryStatus,
} from '../../root/message-preview/useMessageDeliveryStatus';
import { useStateStore } from '../../root/useStateStore';
import { createStyles } from '../../theme/createStyles';
import { useTheme } from '../../theme/ThemeContext';
import { Box } from '../../ui/box/Box';
import { useChannelName } from '../../ui/channel-state/channelState';
import { useIsDirectChat } from '../actions/channelFacts';
import { LINE_ICON_SIZE, line, prefixText, senderLimits } from './look';

export interface ChannelMessagePreviewDeliveryStatusProps {
  channel: ChatChannel;
  message: Message;
}

interface PrefixProps extends ChannelMessagePreviewDeliveryStatusProps {
  iconSize: number;
  styles: { container: ViewStyle; text: TextStyle; username: TextStyle };
}

/**
 * `delivered` and `read` share an icon and a slot, so only the colour and the spoken label tell
 * them apart. A `stroke` set in the theme's `checkAllIcon` removes the difference in colour.
 */
const MARKS = {
  delivered: { icon: 'CheckAll', label: 'channelPreview.deliveryStatus.delivered', slot: 'checkAllIcon' },
  read: { icon: 'CheckAll', label: 'channelPreview.deliveryStatus.read', slot: 'checkAllIcon' },
  sending: { icon: 'Time', label: 'message.status.sending', slot: 'timeIcon' },
  sent: { icon: 'Check', label: 'channelPreview.deliveryStatus.sent', slot: 'checkIcon' },
} as const;

type Mark = keyof typeof MARKS;

/**
 * Read events count as on unless they are switched off outright: a missing `readEvents` or a
 * missing `enabled` gives true.
 */
const selectReadEvents = ({ readEvents }: { readEvents?: { enabled?: boolean } }) =>
  readEvents?.enabled !== false;

function useMark({ channel, message }: ChannelMessagePreviewDeliveryStatusProps): Mark | undefined {
  const isSwitchedOn = useStateStore(channel.configState, selectReadEvents);
  // A channel that has no id yet, or is about to be disposed of, is treated as if read events were
  // off.
  const isReadEventsEnabled = isSwitchedOn && !!channel.id && !channel.pendingDisposal;
  // This hook has to stay above the early returns below, because React needs the same hooks in the
  // same order at each render.
  const { status } = useMessageDeliveryStatus({ channel, isReadEventsEnabled, lastMessage: message });

  // The order decides which state wins. A deleted message gets no mark whatever its status, and a
  // message still being sent shows that before the channel's status is looked at.
  if (message.type === 'deleted') return undefined;
  if (message.status === MessageStatusTypes.SENDING) return 'sending';
  // The message itself must also be received. If the status is `READ` but the message is not,
  // neither of the tests below matches, and there is no mark.
  if (status === MessageDeliveryStatus.READ && message.status === MessageStatusTypes.RECEIVED) return 'read';
  if (status === MessageDeliveryStatus.DELIVERED) return 'delivered';
  return status === MessageDeliveryStatus.SENT ? 'sent' : undefined;
}

/**
 * The theme's slot is spread last, so it can replace the size and the colour chosen here.
 */
function MarkIcon({ mark, size }: { mark: Mark; size: number }) {
  const { channelPreview, semantics } = useTheme().theme;
  const { icon, slot } = MARKS[mark];
  const Icon = useComponentsContext().icons[icon];
  return (
    <Icon
      size={size}
      stroke={mark === 'read' ? semantics.accentPrimary : semantics.chatTextTimestamp}
      testID={`channel-preview-status-${mark}`}
      {...channelPreview.messageDeliveryStatus[slot]}
    />
  );
}

function OwnPrefix({ iconSize, styles, ...props }: PrefixProps) {
  const { t } = useTranslationContext();
  const mark = useMark(props);
  // Without a mark there is no key to look up. With `sent` the key is
  // `channelPreview.deliveryStatus.sent.accessibilityLabel`.
  const label = useA11yLabel(mark && `${MARKS[mark].label}.accessibilityLabel`);
  return (
    <CompositeAccessibilityProbe label={label}>
      <Box style={styles.container}>
        {mark && <MarkIcon mark={mark} size={iconSize} />}
        <Text style={styles.text} testID="channel-preview-sender">{`${t('common.you.label', 'You')}:`}</Text>
      </Box>
    </CompositeAccessibilityProbe>
  );
}

function SenderPrefix({ channel, message: { user }, styles }: PrefixProps) {
  const name = useChannelName(channel);
  const isDirectChat = useIsDirectChat(channel);
  // A message without an author has nobody to name, and a direct chat without a name of its own
  // leaves the sender out. A group, or a direct chat that has a name, shows the sender, by id if
  // the user's name is empty.
  if (!user || (isDirectChat && !name)) return null;
  return (
    <Text numberOfLines={1} style={styles.username} testID="channel-preview-sender">
      {`${user.name || user.id}:`}
    </Text>
  );
}

/** Who wrote a message, where the title does not say so; for an own message also how far it got. */
export function MessagePrefix(props: PrefixProps) {
  const { userId } = useChatContext().client;
  // The branches are components of their own, so the hooks behind the delivery mark run only for
  // the user's own messages.
  return props.message.user?.id === userId ? <OwnPrefix {...props} /> : <SenderPrefix {...props} />;
}

export function ChannelMessagePreviewDeliveryStatus(props: ChannelMessagePreviewDeliveryStatusProps) {
  return <MessagePrefix {...props} iconSize={LINE_ICON_SIZE} styles={useStyles()} />;
}

/**
 * `senderLimits` is applied to other people's names alone, which can be of any length; the theme's
 * slot comes after it and can lift those limits.
 */
const useStyles = createStyles(({ channelPreview: { messageDeliveryStatus }, semantics }) => ({
  container: { ...line, ...messageDeliveryStatus.container },
  text: { ...prefixText, color: semantics.textTertiary, ...messageDeliveryStatus.text },
  username: {
    ...prefixText,
    color: semantics.textTertiary,
    ...senderLimits,
    ...messageDeliveryStatus.username,
  },
}));
