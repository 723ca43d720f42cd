import type { DravelChat } from '../DravelChat';
import { LiveList } from '../store/LiveList';
import type { Unsubscribe } from '../store/StateStore';
import type { PollVotePage, PollVoteRecord } from './types';

const VOTE_EVENTS = ['poll.vote_casted', 'poll.vote_changed', 'poll.vote_removed'] as const;

export interface PollVoteSource {
  pollId: string;
  /** Whether a vote that was just cast or changed stands in this list. */
  belongs(vote: PollVoteRecord): boolean;
  query(next?: string): Promise<PollVotePage>;
}

/** The comments of a poll, or the votes for one of its options: the latest change first. */
export class PollVoteList extends LiveList<PollVoteRecord> {
  /** The latest failure, which a later page leaves standing. */
  error?: Error;

  constructor(
    private readonly client: DravelChat,
    private readonly source: PollVoteSource,
  ) {
    super();
    // What is cast shows at once, also ahead of the first page.
    this.state.partialNext({ items: [] });
    this.state.addPreprocessor(({ lastQueryError }) => {
      this.error = lastQueryError ?? this.error;
    });
  }

  registerSubscriptions(): Unsubscribe {
    const subscriptions = VOTE_EVENTS.map((type) =>
      this.client.on(type, ({ poll, poll_vote: vote }) => {
        if (!vote || (poll?.id && poll.id !== this.source.pollId)) return;
        const top = type !== 'poll.vote_removed' && this.source.belongs(vote) ? [vote] : [];
        this.change((votes) => [...top, ...votes.filter(({ id }) => id !== vote.id)]);
      }),
    );
    return () => {
      for (const subscription of subscriptions) subscription.unsubscribe();
    };
  }

  protected async fetchPage(cursor?: string) {
    const { votes, next } = await this.source.query(cursor);
    return { items: votes, next };
  }

  protected idOf({ id }: PollVoteRecord) {
    return id;
  }
}
