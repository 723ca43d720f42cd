import { memo } from 'react';
import { Text, View } from 'react-native';
import type { ChatThread, MessagePaginatorState, ThreadState } from '../../../clients/chat';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { useThreadContext } from '../../root/contexts/ThreadContext';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { useStateStore } from '../../root/useStateStore';
import { createStyles } from '../../theme/createStyles';
import { primitives } from '../../theme/tokens/primitives';
import { strongFinePrint } from '../../ui/textStyles';
import type { MessageGroupStyle } from '../list/groupStyles';
import { type InlineLoadingMoreIndicatorProps, PageSpinner } from '../rows/loadingIndicators';
import { repliesLabel } from './repliesLabel';

export interface ThreadFooterComponentProps extends InlineLoadingMoreIndicatorProps {
  /** With false the parent message answers presses like any other. */
  parentMessagePreventPress?: boolean;
  thread?: ChatThread;
}

const ALONE: MessageGroupStyle[] = ['single'];

const selectIsLoading = ({ isLoading }: MessagePaginatorState) => isLoading;
const selectParent = ({ parentMessage, replyCount }: ThreadState) => ({ parentMessage, replyCount });

/** Shows while replies of the screen's thread load. */
export function InlineLoadingMoreThreadIndicator() {
  const isLoading = useStateStore(useThreadContext().thread?.messagePaginator.state, selectIsLoading);
  return isLoading ? <PageSpinner padding={primitives.spacingXs} /> : null;
}

const ThreadFooterComponentWithContext = memo(function ThreadFooterComponentWithContext({
  parentMessagePreventPress = true,
  thread,
}: ThreadFooterComponentProps) {
  const styles = useStyles();
  const { Message } = useComponentsContext();
  const { t } = useTranslationContext();
  const { parentMessage, replyCount } = useStateStore(thread?.state, selectParent) ?? {};
  if (!parentMessage) return null;

  return (
    <View style={styles.container} testID="thread-footer-component">
      <Message groupStyles={ALONE} message={parentMessage} preventPress={parentMessagePreventPress} />
      <View style={styles.bar}>
        <Text style={styles.text}>{repliesLabel(t, replyCount ?? parentMessage.reply_count)}</Text>
      </View>
      <InlineLoadingMoreThreadIndicator />
    </View>
  );
});

/** Stands at the older end of a thread's list: the message that was answered, and how often. */
export function ThreadFooterComponent({ parentMessagePreventPress, thread }: ThreadFooterComponentProps) {
  const context = useThreadContext();
  return (
    <ThreadFooterComponentWithContext
      parentMessagePreventPress={parentMessagePreventPress}
      thread={thread ?? context.thread}
    />
  );
}

const useStyles = createStyles(({ semantics, thread: { newThread } }) => ({
  bar: {
    backgroundColor: semantics.backgroundCoreSurfaceSubtle,
    borderBottomWidth: 1,
    borderColor: semantics.borderCoreSubtle,
    borderTopWidth: 1,
    marginVertical: primitives.spacingXs,
    paddingVertical: primitives.spacingXs,
    width: '100%',
    ...newThread.container,
  },
  container: { paddingTop: primitives.spacingXs },
  text: { ...strongFinePrint, color: semantics.chatTextSystem, textAlign: 'center', ...newThread.text },
}));
