/*
 * Fills the place beside a bubble with the author's picture or with an empty box of the same size,
 * so that the bubbles of a run stay in line. Props go before the context, and a message without a
 * user gets the empty box too.
 */
import { type MessageContextValue, useMessageContext } from '../../root/contexts/MessageContext';
import { useTheme } from '../../theme/ThemeContext';
import { type AvatarSize, avatarSizes } from '../../ui/avatar/sizes';
import { UserAvatar } from '../../ui/avatar/UserAvatar';
import { Box } from '../../ui/box/Box';

export interface MessageAuthorProps
  extends Partial<Pick<MessageContextValue, 'lastGroupMessage' | 'message' | 'showAvatar'>> {
  /**
   * Sizes both the picture and the blank, so the two cannot differ in width.
   */
  size?: AvatarSize;
}

/** The author's picture beside the last message of a run, and a blank of its size beside the others. */
export function MessageAuthor(props: MessageAuthorProps) {
  const context = useMessageContext();
  const { authorWrapper } = useTheme().theme.messageItemView;
  const { lastGroupMessage = context.lastGroupMessage, message = context.message, size = 'md' } = props;
  // A plain false from the props or the context ends the search, so it hides the picture even
  // beside the last message of a run. Only when both leave it open does the place in the run
  // decide.
  const showAvatar = props.showAvatar ?? context.showAvatar ?? lastGroupMessage;
  return (
    <Box style={authorWrapper.container} testID="message-author">
      {showAvatar && message.user ? (
        <UserAvatar size={size} user={message.user} />
      ) : (
        <Box style={avatarSizes[size]} testID="spacer" />
      )}
    </Box>
  );
}

MessageAuthor.displayName = 'MessageAuthor{messageItemView{authorWrapper}}';
