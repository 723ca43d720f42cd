import { useChannelContext } from '../contexts/ChannelContext';
import { useThreadContext } from '../contexts/ThreadContext';
import { useStateStore } from '../useStateStore';

/** The open thread's channel, else the screen's. */
export function useChannel() {
  const { channel } = useChannelContext();
  const { thread } = useThreadContext();
  return thread?.channel ?? channel;
}

/** The open thread's paginator, else the channel's. */
export function useMessagePaginator() {
  const { channel } = useChannelContext();
  const { thread } = useThreadContext();
  return (thread ?? channel).messagePaginator;
}

/** Whether a jump points at this message. A jump redraws only the message that it leaves and the one it reaches. */
export function useIsTargetedMessage(messageId: string): boolean {
  return useStateStore(
    useMessagePaginator().messageFocusSignal,
    ({ signal }) => signal?.messageId === messageId,
  );
}
