/*
 * Draws one pinned message as a row: the sender's avatar and name, the message's status and time,
 * and a preview of its text. The status and preview components come from the components context,
 * the same ones that the channel list can be given, so replacing them there changes this row too.
 * The row holds no state and handles no press.
 */
import { Text, View } from 'react-native';
import type { ChatChannel, Message } from '../../../clients/chat';
import type { ChannelPreviewStatusProps } from '../../channel-list/row/ChannelPreviewStatus';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { useTranslatedMessage } from '../../root/i18n/translatedMessage';
import { createStyles } from '../../theme/createStyles';
import { primitives } from '../../theme/tokens/primitives';
import { UserAvatar } from '../../ui/avatar/UserAvatar';
import { bodyText } from '../../ui/textStyles';
import { directed, row } from '../look';

export interface PinnedMessageItemProps {
  /**
   * Handed on to the status component, which takes a channel along with the message it describes.
   */
  channel: ChatChannel;
  /** Gives the text in place of the time that the chat list would show. */
  formatMessageDate?: ChannelPreviewStatusProps['formatLatestMessageDate'];
  message: Message;
}

export function PinnedMessageItem({ channel, formatMessageDate, message }: PinnedMessageItemProps) {
  const styles = useStyles();
  const { ChannelPreviewLastMessage, ChannelPreviewStatus } = useComponentsContext();
  // Status and preview both get this translated message, so they can't disagree about the text.
  // The id and the sender below are read from the original.
  const shown = useTranslatedMessage(message);
  // The user may be missing. The avatar is then left out and the name stays blank, while the rest
  // of the row is still drawn. A user with an empty name is shown by id.
  const { id, user } = message;
  return (
    <View style={styles.container} testID={`pinned-message-item-${id}`}>
      {user && <UserAvatar size="lg" user={user} />}
      <View style={styles.content}>
        <View style={styles.title}>
          <Text numberOfLines={1} style={styles.name}>
            {user?.name || user?.id}
          </Text>
          <ChannelPreviewStatus
            channel={channel}
            formatLatestMessageDate={formatMessageDate}
            lastMessage={shown}
          />
        </View>
        <ChannelPreviewLastMessage message={shown} />
      </View>
    </View>
  );
}

PinnedMessageItem.displayName = 'PinnedMessageItem{pinnedMessageItem}';

/**
 * The theme's part is spread last in each style, so a theme can override any default here, the
 * text colour and direction included.
 */
const useStyles = createStyles(({ channelDetails: { pinnedMessageItem }, semantics }) => ({
  container: {
    ...row,
    gap: primitives.spacingSm,
    paddingHorizontal: primitives.spacingMd,
    paddingVertical: primitives.spacingSm,
    ...pinnedMessageItem.container,
  },
  content: { flex: 1, gap: primitives.spacingXxxs, ...pinnedMessageItem.content },
  title: { ...row, gap: primitives.spacingXs, ...pinnedMessageItem.title },
  name: { ...bodyText, ...directed(), color: semantics.textPrimary, flex: 1, ...pinnedMessageItem.name },
}));
