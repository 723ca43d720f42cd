import { useRef, useState } from 'react';
import type { MessagePaginator, MessagePaginatorState } from '../../../clients/chat';
import { useStableCallback } from '../../root/useStableCallback';
import { useStateStore } from '../../root/useStateStore';

type Direction = 'newer' | 'older';

const selectIsFirstLoad = ({ isLoading, items }: MessagePaginatorState) => isLoading && !items?.length;

/** Loads pages one at a time. Asking for a load that is under way joins it, and no load ever fails. */
export function useMessageListPagination(paginator: MessagePaginator) {
  const loading = useStateStore(paginator.state, selectIsFirstLoad);
  const [running, setRunning] = useState<Direction>();
  const inFlight = useRef<Partial<Record<Direction, Promise<void>>>>({}).current;

  async function run(direction: Direction) {
    const isOlder = direction === 'older';
    await inFlight[isOlder ? 'newer' : 'older'];
    if ((isOlder ? paginator.hasMoreTail : paginator.hasMoreHead) && !paginator.isLoading) {
      setRunning(direction);
      // The paginator keeps the error, and the reader's next drag tries again.
      await (isOlder ? paginator.toTail() : paginator.toHead()).catch(() => {});
      setRunning(undefined);
    }
    inFlight[direction] = undefined;
  }

  function load(direction: Direction) {
    inFlight[direction] ??= run(direction);
    return inFlight[direction];
  }

  return {
    loading,
    loadingMore: running === 'older',
    loadingMoreRecent: running === 'newer',
    loadMore: useStableCallback(() => load('older')),
    loadMoreRecent: useStableCallback(() => load('newer')),
  };
}
