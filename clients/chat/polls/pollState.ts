/*
 * Turns a poll's flat list of votes into the grouped and counted state that a poll shows.
 * ClientPoll passes in its record with unconfirmed votes laid over it, and hydrates single votes
 * for events and pages.
 */
import type { PollRecord, PollVote, Whole } from '../../protocol';
import { compact } from '../../shared';
import type { DravelChat } from '../DravelChat';
import { isVoteAnswer, type PollState, type PollVoteRecord } from './types';

export const hydrateVote = ({ users }: DravelChat, { user_id, ...vote }: PollVote): PollVoteRecord =>
  compact({ ...vote, user: user_id ? users.profile(user_id) : undefined });

export function pollStateOf(client: DravelChat, record: PollRecord): Whole<PollState> {
  // Relies on the record listing the latest change last. `map` has made a new array, so reversing
  // it leaves the record alone.
  const newestFirst = record.votes.map((vote) => hydrateVote(client, vote)).reverse();
  const answers = newestFirst.filter(isVoteAnswer);
  // Without the check for undefined, an anonymous vote would count as own while the client has no
  // user id.
  const isOwn = ({ user }: PollVoteRecord) => user !== undefined && user.id === client.userId;
  const voted = record.options
    .map(({ id }) => ({ id, votes: newestFirst.filter((vote) => vote.option_id === id) }))
    .filter(({ votes }) => votes.length > 0);
  // Counts of 2, 2 and 1 give 2, so both leaders are listed. With no votes this is -Infinity, but
  // `voted` is empty too.
  const most = Math.max(...voted.map(({ votes }) => votes.length));
  return {
    name: record.name,
    name_i18n: record.name_i18n,
    options: record.options,
    is_closed: record.is_closed,
    allow_answers: record.allow_answers,
    allow_user_suggested_options: record.allow_user_suggested_options,
    enforce_unique_vote: record.enforce_unique_vote,
    max_votes_allowed: record.max_votes_allowed,
    voting_visibility: record.voting_visibility,
    created_by: client.users.profile(record.created_by_id),
    answers_count: answers.length,
    vote_count: newestFirst.length - answers.length,
    vote_counts_by_option: Object.fromEntries(voted.map(({ id, votes }) => [id, votes.length])),
    latest_votes_by_option: Object.fromEntries(voted.map(({ id, votes }) => [id, votes])),
    maxVotedOptionIds: voted.filter(({ votes }) => votes.length === most).map(({ id }) => id),
    ownVotesByOptionId: Object.fromEntries(
      voted.flatMap(({ id, votes }) => votes.filter(isOwn).map((vote) => [id, vote])),
    ),
    ownAnswer: answers.find(isOwn),
  };
}
