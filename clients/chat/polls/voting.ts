import type { PollRecord, PollVote } from '../../protocol';
import { isVoteAnswer } from './types';

export type OwnVote = PollVote & { user_id: string };

/** Whether a vote for that option would be one more than the poll allows this person. */
export function exceedsLimit(
  { votes, max_votes_allowed }: PollRecord,
  { user_id, option_id }: OwnVote,
): boolean {
  const others = votes.filter(
    (vote) => vote.user_id === user_id && !isVoteAnswer(vote) && vote.option_id !== option_id,
  );
  return max_votes_allowed > 0 && others.length >= max_votes_allowed;
}

/** The poll as the service will have it after that vote. It does no harm to one that has the vote already. */
export function withVote(poll: PollRecord, cast: OwnVote): PollRecord {
  const own = poll.votes.filter((vote) => vote.user_id === cast.user_id && !isVoteAnswer(vote));
  if (own.some((vote) => vote.option_id === cast.option_id) || exceedsLimit(poll, cast)) return poll;
  const moved = poll.enforce_unique_vote ? own[0] : undefined;
  return {
    ...poll,
    votes: [...poll.votes.filter((vote) => vote !== moved), { ...cast, id: moved?.id ?? cast.id }],
  };
}

/** Without `optionId` it is the person's comment that goes. */
export const withoutVote = (poll: PollRecord, userId: string, optionId?: string): PollRecord => ({
  ...poll,
  votes: poll.votes.filter((vote) => vote.user_id !== userId || vote.option_id !== optionId),
});

type VoteChange = { type: 'poll.vote_casted' | 'poll.vote_changed' | 'poll.vote_removed'; vote: PollVote };

/** What happened between two copies of a poll's votes, in order. */
export function changesBetween(before: PollVote[], after: PollVote[]): VoteChange[] {
  const earlier = new Map(before.map((vote) => [vote.id, vote]));
  const changes: VoteChange[] = [];
  for (const vote of after) {
    const old = earlier.get(vote.id);
    earlier.delete(vote.id);
    if (old?.updated_at !== vote.updated_at)
      changes.push({ type: old ? 'poll.vote_changed' : 'poll.vote_casted', vote });
  }
  const removals = [...earlier.values()].map((vote): VoteChange => ({ type: 'poll.vote_removed', vote }));
  return [...removals, ...changes];
}
