/*
 * A small stack of pictures shows who took part in a thread. The outer component picks the
 * message, its own prop before the context's, and the inner one needs only that message and the
 * theme.
 */
import { View } from 'react-native';
import type { Message } from '../../../clients/chat';
import { useMessageContext } from '../../root/contexts/MessageContext';
import { useTheme } from '../../theme/ThemeContext';
import { UserAvatarStack } from '../../ui/avatar/AvatarStack';

export interface MessageRepliesAvatarsProps {
  message?: Message;
}

export function MessageRepliesAvatarsWithContext({ message }: Required<MessageRepliesAvatarsProps>) {
  const { replies } = useTheme().theme.messageItemView;
  // Hidden from screen readers, as the pictures are decoration beside a labelled link. At most
  // three are asked for, and a message without participants gives an empty stack.
  return (
    <View aria-hidden style={replies.avatarStackContainer}>
      <UserAvatarStack
        avatarSize="sm"
        maxVisible={3}
        overlap={0.4}
        users={message.thread_participants ?? []}
      />
    </View>
  );
}

/** The pictures of those who replied in the message's thread. */
export function MessageRepliesAvatars({ message }: MessageRepliesAvatarsProps) {
  const context = useMessageContext();
  return <MessageRepliesAvatarsWithContext message={message ?? context.message} />;
}
