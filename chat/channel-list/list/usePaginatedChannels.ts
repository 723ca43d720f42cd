/*
 * Turns a paginator into what a list needs to draw itself: its rows, its flags and three
 * callbacks. Rows, errors and the end of the list come from the paginator's own state; the hook
 * adds only which kind of query it has started. All the callbacks go through one runner, and an
 * effect uses the same way to fetch the first page once a user id is known.
 */
import { useEffect, useRef, useState } from 'react';
import type { ChannelPaginator, ChatChannel, PagedState } from '../../../clients/chat';
import { useWhileShown } from '../../../common';
import { useClientUserId } from '../../root/connection/useClientUserId';
import { useChatContext } from '../../root/contexts/ChatContext';
import { useStableCallback } from '../../root/useStableCallback';
import { useStateStore } from '../../root/useStateStore';

const REFRESH_WINDOW_MS = 5000;

/**
 * The keys are also the names kept in `running`, by which a next page and a refresh are told
 * apart.
 */
const QUERIES = {
  loadChannels: (paginator: ChannelPaginator) => paginator.toTail(),
  refresh: (paginator: ChannelPaginator) => paginator.toTail({ keepPreviousItems: true, reset: 'yes' }),
  reload: (paginator: ChannelPaginator) => paginator.reload(),
};

type QueryKind = keyof typeof QUERIES;

const selectAll = (state: PagedState<ChatChannel>) => state;

/** A query that is asked for while another runs, or after the list is gone, is dropped. */
function useQueryRunner(paginator: ChannelPaginator) {
  // The paginator is kept beside the kind, so that a query still running for an earlier paginator
  // is not reported for the one now in use.
  const [running, setRunning] = useState<{ kind: QueryKind; paginator: ChannelPaginator }>();
  const run = useWhileShown(async (kind: QueryKind) => {
    if (paginator.isLoading) return;
    const query = { kind, paginator };
    setRunning(query);
    // The user learns of a failure through the paginator's state.
    await QUERIES[kind](paginator).catch((error) => console.warn(error));
    // The paginator's state tells of the end first, so the next query may have begun by now.
    setRunning((latest) => (latest === query ? undefined : latest));
  });
  return { run, running: running?.paginator === paginator ? running.kind : undefined };
}

export function usePaginatedChannels({ paginator }: { paginator: ChannelPaginator }) {
  const userId = useClientUserId(useChatContext().client);
  const { hasMoreTail, isLoading, items, lastQueryError } = useStateStore(paginator.state, selectAll);
  const { run, running } = useQueryRunner(paginator);
  const lastRefreshAt = useRef(Date.now());

  const reloadList = useStableCallback(async () => run('reload'));
  const loadNextPage = useStableCallback(async () => {
    // A list that reaches its end before the first page is there asks for nothing.
    if (paginator.isInitialized) await run('loadChannels');
  });
  const refreshList = useStableCallback(async () => {
    // The clock starts at mounting. After a refresh at 10 s, one at 13 s is skipped (3000 < 5000)
    // and one at 15 s runs. A failed query lifts the wait, so the user can retry at once.
    if (Date.now() - lastRefreshAt.current < REFRESH_WINDOW_MS && !lastQueryError) return;
    lastRefreshAt.current = Date.now();
    await run('refresh');
  });

  // An empty array counts as loaded, so a user without channels does not set off the effect again.
  const needsFirstPage = !items;
  useEffect(() => {
    if (needsFirstPage && userId && !paginator.isLoading) void reloadList();
  }, [needsFirstPage, paginator, reloadList, userId]);

  // `loadingNextPage` also checks `isLoading`, since `running` is cleared a little after the
  // paginator reports the end.
  return {
    channelListInitialized: !needsFirstPage,
    channels: items,
    error: lastQueryError,
    hasNextPage: hasMoreTail,
    loadingChannels: needsFirstPage && !lastQueryError,
    loadingNextPage: running === 'loadChannels' && isLoading,
    loadNextPage,
    refreshing: running === 'refresh',
    refreshList,
    reloadList,
  };
}
