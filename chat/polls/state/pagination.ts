import { useCallback, useEffect, useMemo } from 'react';
import {
  isVoteAnswer,
  type PagedState,
  type PollOptionRecord,
  PollVoteList,
  type PollVoteQuery,
  type PollVoteRecord,
} from '../../../clients/chat';
import { useChatContext } from '../../root/contexts/ChatContext';
import { useStableCallback } from '../../root/useStableCallback';
import { useStateStore } from '../../root/useStateStore';
import { usePollContext } from './PollContext';

export interface PollPaginationOptions {
  /** Whether an empty list asks for its first page by itself; it does by default. */
  loadFirstPage?: boolean;
  /** Added to every query. */
  paginationParams?: PollVoteQuery;
}

const NONE: PollVoteRecord[] = [];

const selectList = ({ isLoading, items = NONE }: PagedState<PollVoteRecord>) => ({
  loading: isLoading,
  votes: items,
});

/** The votes for that option, or without one the comments. */
function useVoteList(
  { loadFirstPage = true, paginationParams = {} }: PollPaginationOptions,
  optionId?: string,
) {
  const { client } = useChatContext();
  const { poll } = usePollContext();

  const query = useStableCallback((next?: string) => {
    const { filter, sort = [] } = paginationParams;
    const options = next ? { ...paginationParams.options, next } : paginationParams.options;
    const latestFirst = (field: string) => [{ direction: -1 as const, field }, ...sort];
    return optionId
      ? poll.queryOptionVotes({
          filter: { option_id: optionId, ...filter },
          options,
          sort: latestFirst('created_at'),
        })
      : poll.queryAnswers({ filter, options, sort: latestFirst('updated_at') });
  });

  const list = useMemo(() => {
    const belongs = optionId ? (vote: PollVoteRecord) => vote.option_id === optionId : isVoteAnswer;
    return new PollVoteList(client, { belongs, pollId: poll.id, query });
  }, [client, optionId, poll, query]);
  useEffect(() => list.registerSubscriptions(), [list]);

  const { loading, votes } = useStateStore(list.state, selectList);
  const loadMore = useCallback(async () => {
    // A failure stands in `error`.
    if (!list.isLoading) await list.toTail().catch(() => {});
  }, [list]);
  const needsPage = loadFirstPage && votes.length === 0;
  useEffect(() => {
    if (!needsPage) return;
    void loadMore();
    // An empty list has no end to scroll to, which would ask again after a failure.
    const recovery = client.on('connection.recovered', () => list.recover());
    return () => recovery.unsubscribe();
  }, [client, list, loadMore, needsPage]);

  return { error: list.error, hasNextPage: list.next !== null, loading, loadMore, next: list.next, votes };
}

/** The comments of the poll, the latest change first, page by page and kept live. */
export function usePollAnswersPagination(options: PollPaginationOptions = {}) {
  const { votes, ...paging } = useVoteList(options);
  return { ...paging, pollAnswers: votes };
}

/** The votes for one option, newest first, page by page and kept live. */
export function usePollOptionVotesPagination({
  option,
  ...options
}: PollPaginationOptions & { option: Pick<PollOptionRecord, 'id'> }) {
  return useVoteList(options, option.id);
}
