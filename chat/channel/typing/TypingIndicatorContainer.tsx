import type { PropsWithChildren } from 'react';
import { View } from 'react-native';
import { useChannelContext } from '../../root/contexts/ChannelContext';
import { useChatContext } from '../../root/contexts/ChatContext';
import { useThreadContext } from '../../root/contexts/ThreadContext';
import { createStyles } from '../../theme/createStyles';
import { primitives } from '../../theme/tokens/primitives';
import { filterTypingUsers, type TypingFilter, useTypingRecord } from '../../ui/channel-state/typingUsers';

/** What is given takes the place of what the contexts say. */
export type TypingIndicatorContainerProps = PropsWithChildren<TypingFilter>;

/** Shows its children while someone else is typing here. */
export function TypingIndicatorContainer({ children, ...given }: TypingIndicatorContainerProps) {
  const styles = useStyles();
  const chat = useChatContext();
  const { thread } = useThreadContext();
  const record = useTypingRecord(useChannelContext().channel);
  const { client = chat.client, threadId = thread?.id, typing = record } = given;
  if (filterTypingUsers({ client, threadId, typing }).length === 0) return null;

  return (
    <View style={styles.container} testID="typing-indicator-container">
      {children}
    </View>
  );
}

TypingIndicatorContainer.displayName = 'TypingIndicatorContainer{messageList{typingIndicatorContainer}}';

const useStyles = createStyles(({ messageList }) => ({
  container: {
    paddingHorizontal: primitives.spacingMd,
    paddingVertical: primitives.spacingXs,
    width: '100%',
    ...messageList.typingIndicatorContainer,
  },
}));
