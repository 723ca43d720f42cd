import { useLayoutEffect } from 'react';
import { useChannelContext } from '../../root/contexts/ChannelContext';
import { useThreadContext } from '../../root/contexts/ThreadContext';
import { useMessagePaginator } from '../../root/state-hooks/activeChannel';

/** Brings a chat that was left in old history to its newest page, unless it is on its way to a message. */
export function useJumpToLatestOnOpen() {
  const { channel, hasPendingInitialTargetLoad } = useChannelContext();
  const { thread } = useThreadContext();
  const paginator = useMessagePaginator();

  useLayoutEffect(() => {
    const isOpen = thread || (channel.initialized && !channel.isProvisional);
    const isInHistory = paginator.items?.length && !paginator.isActiveIntervalAtHead;
    if (!isOpen || !isInHistory || paginator.isLoading || hasPendingInitialTargetLoad?.()) return;
    paginator.jumpToTheLatestMessage().catch((error: unknown) => {
      console.warn('Jumping to the latest message failed:', error);
    });
  }, [channel, hasPendingInitialTargetLoad, paginator, thread]);
}
