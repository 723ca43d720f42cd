import type { MessagePaginator, MessagePaginatorState } from '../../../clients/chat';
import { useChannelContext } from '../../root/contexts/ChannelContext';
import { useStateStore } from '../../root/useStateStore';

const selectHasNoAnswer = ({ items, lastQueryError }: MessagePaginatorState) => !items && !lastQueryError;

/** The first page comes with the screen's watch of the channel, during which the paginator itself is not loading. */
export function useIsAwaitingWatch(paginator: MessagePaginator): boolean {
  const { initializeOnMount = true } = useChannelContext();
  return useStateStore(paginator.state, selectHasNoAnswer) && initializeOnMount;
}
