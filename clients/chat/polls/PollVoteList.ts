import type { DravelChat } from '../DravelChat';
import { PagedQuery } from '../store/PagedQuery';
import { publish } from '../store/publish';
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
export class PollVoteList extends PagedQuery<PollVoteRecord> {
  /** The latest failure, which a later page leaves standing. */
  error?: Error;
  private votes: PollVoteRecord[] = [];
  /** A page that was under way may still hold these as they were. */
  private readonly heardOf = new Set<string>();

  constructor(
    private readonly client: DravelChat,
    private readonly source: PollVoteSource,
  ) {
    super();
    this.state.addPreprocessor(({ lastQueryError }) => {
      this.error = lastQueryError ?? this.error;
    });
  }

  /** Absent before the first page, null after the last. */
  get next(): string | null | undefined {
    return this.reached && (this.reached.next || null);
  }

  registerSubscriptions(): Unsubscribe {
    const subscriptions = VOTE_EVENTS.map((type) =>
      this.client.on(type, ({ poll, poll_vote: vote }) => {
        if (!vote || (poll?.id && poll.id !== this.source.pollId)) return;
        this.note(vote, type !== 'poll.vote_removed' && this.source.belongs(vote));
      }),
    );
    return () => {
      for (const subscription of subscriptions) subscription.unsubscribe();
    };
  }

  protected async loadPage(next?: string): Promise<string | undefined> {
    const page = await this.source.query(next);
    const known = new Set([...this.heardOf, ...this.votes.map(({ id }) => id)]);
    this.votes = [...this.votes, ...page.votes.filter(({ id }) => !known.has(id))];
    return page.next;
  }

  protected collect(): PollVoteRecord[] {
    return this.votes;
  }

  private note(vote: PollVoteRecord, isListed: boolean): void {
    this.heardOf.add(vote.id);
    const others = this.votes.filter(({ id }) => id !== vote.id);
    if (!isListed && others.length === this.votes.length) return;
    this.votes = isListed ? [vote, ...others] : others;
    publish(this.state, { items: this.votes });
  }
}
