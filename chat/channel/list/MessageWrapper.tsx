import { memo, useMemo } from 'react';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { useChannelContext } from '../../root/contexts/ChannelContext';
import { useChatContext } from '../../root/contexts/ChatContext';
import { useMessagesContext } from '../../root/contexts/MessagesContext';
import { useIsTargetedMessage, useMessagePaginator } from '../../root/state-hooks/activeChannel';
import { useStateStore } from '../../root/useStateStore';
import { createStyles } from '../../theme/createStyles';
import { ThemeProvider, useTheme } from '../../theme/ThemeContext';
import { primitives } from '../../theme/tokens/primitives';
import { Box } from '../../ui/box/Box';
import { DaySeparator } from './DaySeparator';
import { useMessageListItemContext } from './MessageListItemContext';
import type { MessageListItemWithNeighbours } from './rowRecords';
import { isFirstUnread } from './separators';
import { useMessageDateSeparator } from './useMessageDateSeparator';
import { useMessageGroupStyles } from './useMessageGroupStyles';

/** The unread count on the one row that carries the unread separator, and nothing on all others. */
function useUnreadSeparator({ message, previousMessage }: MessageListItemWithNeighbours, isOwn: boolean) {
  const { shouldShowUnreadUnderlay } = useMessagesContext();
  const { parentMessageId, unreadStateSnapshot } = useMessagePaginator();
  return useStateStore(
    shouldShowUnreadUnderlay && !parentMessageId ? unreadStateSnapshot : undefined,
    (snapshot) =>
      isFirstUnread(snapshot, { isOwn, message, previousMessage }) ? snapshot.unreadCount : undefined,
  );
}

interface MessageWrapperProps extends MessageListItemWithNeighbours {
  /** The list draws the day separator itself. */
  isDatedByList?: boolean;
}

/** One row of the list: the day separator, the unread separator and the message. */
export const MessageWrapper = memo(function MessageWrapper({ isDatedByList, ...row }: MessageWrapperProps) {
  const { message, nextMessage, previousMessage } = row;
  const styles = useStyles();
  const { InlineUnreadIndicator, Message, MessageSystem } = useComponentsContext();
  const { hideDateSeparators, maxTimeBetweenGroupedMessages } = useChannelContext();
  const { getMessageGroupStyle } = useMessagesContext();
  const { goToMessage, modifiedTheme, noGroupByUser, onThreadSelect } = useMessageListItemContext();
  const { theme } = useTheme();
  const { userId } = useChatContext().client;
  const isOwn = message.user?.id === userId;
  const isSystem = message.type === 'system';

  const isTargetedMessage = useIsTargetedMessage(message.id);
  const unreadCount = useUnreadSeparator(row, isOwn);
  const dateSeparatorDate = useMessageDateSeparator({ hideDateSeparators, message, previousMessage });
  const groupStyles = useMessageGroupStyles({
    ...row,
    dateSeparatorDate,
    getMessageGroupStyle,
    maxTimeBetweenGroupedMessages,
    noGroupByUser,
  });
  const messageStyle = useMemo(() => [styles.message], [styles]);

  const content = (
    <>
      {dateSeparatorDate && !isDatedByList && (
        <DaySeparator message={message} previousMessage={previousMessage} />
      )}
      {unreadCount !== undefined && (
        <Box style={styles.unreadSeparator}>
          <InlineUnreadIndicator unreadCount={unreadCount} />
        </Box>
      )}
      {isSystem ? (
        <MessageSystem message={message} style={styles.message} />
      ) : (
        <Message
          goToMessage={goToMessage}
          groupStyles={groupStyles}
          isTargetedMessage={isTargetedMessage}
          isVeryLastMessage={!nextMessage}
          message={message}
          onThreadSelect={onThreadSelect}
          showUnreadUnderlay={unreadCount !== undefined}
          style={messageStyle}
        />
      )}
    </>
  );

  return (
    <Box testID={`message-list-item-${message.id}`}>
      {isOwn && modifiedTheme !== theme && !isSystem ? (
        <ThemeProvider mergedStyle={modifiedTheme}>{content}</ThemeProvider>
      ) : (
        content
      )}
    </Box>
  );
});

const useStyles = createStyles(({ messageList }) => ({
  message: { ...messageList.messageContainer },
  unreadSeparator: { paddingVertical: primitives.spacingXs, ...messageList.unreadUnderlayContainer },
}));
