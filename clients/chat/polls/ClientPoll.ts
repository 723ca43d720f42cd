import pLimit from 'p-limit';
import { nowNs, type PollRecord, type PollVote, VOTE_LIMIT_STATUS } from '../../protocol';
import { asError, generateRandomId, RequestError } from '../../shared';
import type { DravelChat } from '../DravelChat';
import { CORE_NOTIFICATION_TYPE } from '../notifications/types';
import { publishContent } from '../store/publish';
import { StateStore } from '../store/StateStore';
import { statusOf } from '../transport/Api';
import { hydrateVote, pollStateOf } from './pollState';
import type { PollState, PollVotePage, PollVoteQuery } from './types';
import { changesBetween, exceedsLimit, withoutVote, withVote } from './voting';

type Guess = (poll: PollRecord) => PollRecord;

const PAGE_SIZE = 25;
const VOTE_FAILED = 'api:poll:vote:failed';
const ANSWER_FAILED = 'api:poll:answer:failed';
const OPTION_FAILED = 'api:poll:option:failed';

/**
 * One poll: the service's record, with the user's unconfirmed votes laid over it. A refused vote, comment or option
 * raises a notification before it rejects. The service knows a poll's message, so the operations do without its id.
 */
export class ClientPoll {
  readonly id: string;
  readonly state: StateStore<PollState>;
  private record: PollRecord;
  /** The votes of which listeners have been told. */
  private told: PollVote[];
  /** What all members are sent of an anonymous poll does not say which votes are the user's. */
  private readonly ownVoteIds = new Set<string>();
  private guesses: Guess[] = [];
  private readonly inTurn = pLimit(1);

  constructor(
    private readonly client: DravelChat,
    record: PollRecord,
  ) {
    this.id = record.id;
    this.record = record;
    this.told = record.votes;
    this.merge(record);
    this.state = new StateStore<PollState>(pollStateOf(client, record));
  }

  /** The poll as the service has confirmed it. */
  get data(): PollRecord {
    return this.record;
  }

  /** Shows at once. In a poll of one vote each, it moves the user's vote. */
  async castVote(optionId: string, _messageId?: string): Promise<unknown> {
    const now = nowNs();
    const { api, userId: user_id = '' } = this.client;
    const vote = { id: generateRandomId(), option_id: optionId, user_id, created_at: now, updated_at: now };
    if (exceedsLimit(this.guessed, vote))
      throw this.report(
        VOTE_FAILED,
        new RequestError('Take one of your votes back first.', VOTE_LIMIT_STATUS),
      );
    return this.write(
      VOTE_FAILED,
      () => api.write('castPollVote', { poll_id: this.id, option_id: optionId }),
      (poll) => withVote(poll, vote),
    );
  }

  /** Takes back one of the user's votes, or their comment. */
  async removeVote(voteId: string, _messageId?: string): Promise<unknown> {
    const { api, userId = '' } = this.client;
    const vote = this.guessed.votes.find(({ id, user_id }) => id === voteId && user_id === userId);
    if (!vote) throw this.report(VOTE_FAILED, new Error('That vote is no longer there.'));
    return this.write(
      VOTE_FAILED,
      () => api.write('removePollVote', { poll_id: this.id, option_id: vote.option_id }),
      (poll) => withoutVote(poll, userId, vote.option_id),
    );
  }

  /** Also changes the user's earlier comment. */
  addAnswer(text: string, _messageId?: string): Promise<unknown> {
    return this.write(ANSWER_FAILED, () =>
      this.client.api.write('addPollAnswer', { poll_id: this.id, text }),
    );
  }

  createOption({ text }: { text: string }): Promise<unknown> {
    return this.write(OPTION_FAILED, () =>
      this.client.api.write('addPollOption', { poll_id: this.id, text }),
    );
  }

  /** Raises no notification: whoever ends a poll tells of either outcome. */
  close(): Promise<unknown> {
    const closing = this.inTurn(() => this.client.api.write('closePoll', { poll_id: this.id }));
    return closing.finally(this.show);
  }

  queryAnswers(query: PollVoteQuery = {}): Promise<PollVotePage> {
    return this.queryVotes(true, query);
  }

  queryOptionVotes(query: PollVoteQuery = {}): Promise<PollVotePage> {
    return this.queryVotes(false, query);
  }

  /** Of two copies the higher version wins, but either may tell which votes are the user's. */
  merge(incoming: PollRecord): void {
    const { userId } = this.client;
    for (const { id, user_id } of incoming.votes) if (user_id && user_id === userId) this.ownVoteIds.add(id);
    const newer = incoming.version > this.record.version ? incoming : this.record;
    const votes = newer.votes.map((vote) =>
      this.ownVoteIds.has(vote.id) ? { ...vote, user_id: userId } : vote,
    );
    this.record = { ...newer, votes };
  }

  /** The next copy wins, whatever its version. */
  distrust(): void {
    this.record = { ...this.record, version: 0 };
  }

  /** Publishes the state, and tells listeners of every vote that the service has confirmed since the last time. */
  readonly show = (): void => {
    const { client, id } = this;
    const changes = changesBetween(this.told, this.record.votes);
    this.told = this.record.votes;
    publishContent(this.state, pollStateOf(client, this.guessed));
    for (const { type, vote } of changes)
      client.emit({ type, poll: { id }, poll_vote: hydrateVote(client, vote) });
  };

  private get guessed(): PollRecord {
    return this.guesses.reduce((sofar, guess) => guess(sofar), this.record);
  }

  /** One after the other, so that quick presses reach the service in their order. */
  private async write(failure: string, send: () => Promise<unknown>, guess?: Guess): Promise<unknown> {
    if (guess) this.guesses.push(guess);
    this.show();
    try {
      return await this.inTurn(send);
    } catch (error) {
      throw this.report(failure, asError(error));
    } finally {
      this.guesses = this.guesses.filter((other) => other !== guess);
      this.show();
    }
  }

  private report(failure: string, error: Error): Error {
    const type = statusOf(error) === VOTE_LIMIT_STATUS ? CORE_NOTIFICATION_TYPE.pollCastVoteLimit : failure;
    this.client.notifications.addError({
      message: error.message,
      origin: { emitter: 'Poll', context: { pollId: this.id } },
      options: { type, originalError: error },
    });
    return error;
  }

  private async queryVotes(answers: boolean, { filter, options }: PollVoteQuery): Promise<PollVotePage> {
    const { votes, next } = await this.client.api.request('queryPollVotes', {
      poll_id: this.id,
      answers,
      option_id: filter?.option_id,
      limit: options?.limit ?? PAGE_SIZE,
      next: options?.next,
    });
    return { votes: votes.map((vote) => hydrateVote(this.client, vote)), next };
  }
}
