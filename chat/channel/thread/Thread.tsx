import type { ChatThread, MessagePaginatorState } from '../../../clients/chat';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { ThreadProvider } from '../../root/contexts/ThreadContext';
import { NotificationTargetProvider } from '../../root/notifications/NotificationTargetContext';
import { getThreadNotificationHostId } from '../../root/notifications/targets';
import { useStableCallback } from '../../root/useStableCallback';
import { useStateStore } from '../../root/useStateStore';
import { ReadTrackerContext } from '../reading/useShownList';
import { ChannelShell } from '../screen/ChannelShell';
import { useCreateThreadContext } from '../screen/contextBuilders';
import type { ChannelShellProps } from '../screen/shellProps';
import { retryReplies, useThreadLifecycle } from './useThreadLifecycle';

export interface ThreadProps extends Omit<ChannelShellProps, 'channel' | 'hasPendingInitialTargetLoad'> {
  /** The composer offers to send a reply to the channel as well. */
  allowThreadMessagesInChannel?: boolean;
  /** Names the place where the screen's notifications show; by default it is made from the thread's id. */
  notificationHostId?: string;
  /** The one given at first is called when the screen goes. */
  onThreadDismount?: () => void;
  thread: ChatThread;
}

const selectBlockingError = ({ items, lastQueryError }: MessagePaginatorState) => ({
  error: items ? undefined : lastQueryError,
});

/** The replies to one message. It opens the thread and gives its children, the list and the composer, their contexts. */
export function Thread({
  allowThreadMessagesInChannel = true,
  notificationHostId,
  onThreadDismount,
  thread,
  ...shell
}: ThreadProps) {
  const { LoadingErrorIndicator } = useComponentsContext();
  const { messageFocusSignal, state } = thread.messagePaginator;
  const context = useCreateThreadContext({ allowThreadMessagesInChannel, thread });
  const { error } = useStateStore(state, selectBlockingError);
  const hasPendingInitialTargetLoad = useStableCallback(() =>
    Boolean(messageFocusSignal.getLatestValue().signal),
  );
  const readTracker = useThreadLifecycle(thread, onThreadDismount);

  if (error)
    return <LoadingErrorIndicator error={error} listType="thread" retry={() => retryReplies(thread)} />;
  return (
    <NotificationTargetProvider
      hostId={notificationHostId ?? getThreadNotificationHostId(thread.id)}
      key={`thread-${thread.id}`}
      panel="thread"
    >
      <ReadTrackerContext value={readTracker}>
        <ThreadProvider value={context}>
          <ChannelShell
            {...shell}
            channel={thread.channel}
            hasPendingInitialTargetLoad={hasPendingInitialTargetLoad}
            thread={thread}
          />
        </ThreadProvider>
      </ReadTrackerContext>
    </NotificationTargetProvider>
  );
}
