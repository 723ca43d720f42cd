/*
 * Keeps the polls of a FakeWorld by id and turns what people do to them into events. Votes,
 * comments and suggestions become a patch worked out from the stored poll and end in `update`,
 * which stores it, refreshes the copy in the poll's message and publishes the change. Creating a
 * poll publishes nothing: the chat learns of it with its message, when the world's `say` calls
 * `attach`.
 */
import { msToNs, type NewPoll, nowNs, type PollRecord, type PollVote } from '../../protocol';
import { RequestError } from '../../shared';
import { withoutVote, withVote } from '../polls/voting';
import type { FakeWorld } from './FakeWorld';
import { ME } from './people';

/** The options get the ids "option-0", "option-1" and so on. */
export type PollPlan = Partial<NewPoll> & Partial<Pick<PollRecord, 'id' | 'is_closed' | 'name_i18n'>>;

const toOption = (text: string, at: number) => ({ id: `option-${at}`, text });

/** The polls of the made-up service, and what people do to them. */
export class FakePolls {
  private readonly polls = new Map<string, PollRecord>();
  private latestAt = 0;

  constructor(private readonly world: FakeWorld) {}

  /** As Anna sees it. */
  get(id: string): PollRecord {
    const poll = this.stored(id);
    // Only the returned copy loses the names. A patch must therefore start from `stored`; one
    // built from `get` would wipe out the other voters of an anonymous poll.
    const isHidden = (vote: PollVote) => poll.voting_visibility === 'anonymous' && vote.user_id !== ME.id;
    return {
      ...poll,
      votes: poll.votes.map((vote) => (isHidden(vote) ? { ...vote, user_id: undefined } : vote)),
    };
  }

  /** A poll that is not sent yet. */
  create(cid: string, userId: string, { options = ['Pizza', 'Soup', 'Pancakes'], ...plan }: PollPlan = {}) {
    const poll: PollRecord = {
      id: `poll-${this.polls.size}`,
      name: 'What shall we cook on Sunday?',
      enforce_unique_vote: true,
      max_votes_allowed: 0,
      voting_visibility: 'public',
      allow_answers: false,
      allow_user_suggested_options: false,
      is_closed: false,
      ...plan,
      ...{ cid, options: options.map(toOption), votes: [], created_by_id: userId },
      ...{ created_at: nowNs(), updated_at: nowNs(), version: this.world.seq },
    };
    // A known id leaves the stored poll and its votes as they are, so creating it again gives back
    // the first one.
    if (!this.polls.has(poll.id)) this.polls.set(poll.id, poll);
    return this.get(poll.id);
  }

  /** That person sends a poll. Its message has the same id, which is given back. */
  ask(cid: string, userId: string, plan?: PollPlan): string {
    const { id } = this.create(cid, userId, plan);
    // The poll has to be stored by now, because `say` attaches it by `poll_id`, and `attach`
    // throws for an unknown id.
    this.world.say(cid, userId, { id, poll_id: id });
    return id;
  }

  /** Gives the poll as its message carries it. */
  attach(id: string, message_id: string): PollRecord {
    // `say` publishes the message right after this, as number `seq + 1`, so the poll and its
    // message carry the same version.
    this.polls.set(id, { ...this.stored(id), message_id, version: this.world.seq + 1 });
    return this.get(id);
  }

  vote(id: string, user_id: string, option_id: string): void {
    this.update(id, withVote(this.stored(id), { ...this.newVote(), user_id, option_id }));
  }

  /** Without `optionId` it is the person's comment that goes. */
  takeBack(id: string, userId: string, optionId?: string): void {
    this.update(id, withoutVote(this.stored(id), userId, optionId));
  }

  comment(id: string, user_id: string, answer_text: string): void {
    const poll = this.stored(id);
    const earlier = poll.votes.find((vote) => vote.user_id === user_id && !vote.option_id);
    // A person has one comment per poll: a new one takes over the id of the earlier one, which is
    // filtered out below.
    const comment = { ...this.newVote(), ...(earlier && { id: earlier.id }), user_id, answer_text };
    this.update(id, { votes: [...withoutVote(poll, user_id).votes, comment] });
  }

  suggest(id: string, text: string): void {
    const { options } = this.stored(id);
    this.update(id, { options: [...options, toOption(text, options.length)] });
  }

  update(id: string, patch: Partial<PollRecord>): void {
    this.world.publish((version) => {
      this.polls.set(id, { ...this.stored(id), ...patch, version });
      const poll = this.get(id);
      const message = this.world.messages.get(poll.message_id ?? '');
      // A deleted message has lost its poll, and a later vote must not bring it back.
      if (message?.poll) this.world.messages.set(message.id, { ...message, poll });
      return { type: 'poll.updated', poll };
    });
  }

  private stored(id: string): PollRecord {
    const poll = this.polls.get(id);
    if (!poll) throw new RequestError('That poll is no longer there.', 404);
    return poll;
  }

  private newVote() {
    // At least 1 ms after the previous vote, even if the clock has not moved on, so that times
    // give a clear order.
    this.latestAt = Math.max(nowNs(), this.latestAt + msToNs(1));
    return { id: `vote-${this.world.seq}`, created_at: this.latestAt, updated_at: this.latestAt };
  }
}
