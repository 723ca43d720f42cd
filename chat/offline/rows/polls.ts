/*
 * Converts a poll between its record and its row. The columns bear the same names as the fields,
 * so reading can spread the row and then replace only what needs converting: JSON texts, flags,
 * times and defaults. Options, votes and answers are stored as JSON inside the poll row, not in
 * tables of their own.
 */
import type { StoredPoll } from '../../../clients/chat';
import type { Row, Storable } from '../sql/schema';
import { fromJson, mapStorableToRequiredTimestamp, mapTimestampToStorable, toJson } from './values';

/**
 * Missing translations are written as the text "null" rather than left absent. An upsert skips
 * absent columns, so this is what lets it overwrite translations stored earlier. A missing vote
 * limit is stored as 1.
 */
export const mapPollToStorable = (poll: StoredPoll): Storable<'poll'> => ({
  allow_answers: poll.allow_answers,
  allow_user_suggested_options: poll.allow_user_suggested_options,
  answers_count: poll.answers_count,
  created_at: mapTimestampToStorable(poll.created_at),
  created_by: toJson(poll.created_by),
  created_by_id: poll.created_by_id,
  description: poll.description,
  description_i18n: toJson(poll.description_i18n ?? null),
  enforce_unique_vote: poll.enforce_unique_vote,
  id: poll.id,
  is_closed: poll.is_closed,
  latest_answers: toJson(poll.latest_answers),
  latest_votes_by_option: toJson(poll.latest_votes_by_option),
  max_votes_allowed: poll.max_votes_allowed ?? 1,
  name: poll.name,
  name_i18n: toJson(poll.name_i18n ?? null),
  options: toJson(poll.options),
  own_votes: toJson(poll.own_votes),
  updated_at: mapTimestampToStorable(poll.updated_at),
  vote_count: poll.vote_count,
  vote_counts_by_option: toJson(poll.vote_counts_by_option),
  voting_visibility: poll.voting_visibility,
});

/**
 * The translation columns are taken out of `row` so that their raw JSON text can't reach the
 * record. The text "null" parses to null, and the key is then left out altogether.
 */
export function mapStorableToPoll({ description_i18n, name_i18n, ...row }: Row<'poll'>): StoredPoll {
  const descriptions = fromJson(description_i18n, null);
  const names = fromJson(name_i18n, null);
  // The row has to be spread first, since the converted values below replace its raw ones.
  // `own_votes` falls back to an empty list, the other JSON columns to null.
  return {
    ...row,
    ...(descriptions && { description_i18n: descriptions }),
    ...(names && { name_i18n: names }),
    allow_answers: Boolean(row.allow_answers),
    allow_user_suggested_options: Boolean(row.allow_user_suggested_options),
    created_at: mapStorableToRequiredTimestamp(row.created_at),
    created_by: fromJson(row.created_by, null),
    custom: {},
    description: row.description ?? '',
    latest_answers: fromJson(row.latest_answers, null),
    latest_votes_by_option: fromJson(row.latest_votes_by_option, null),
    options: fromJson(row.options, null),
    own_votes: fromJson(row.own_votes, []),
    updated_at: mapStorableToRequiredTimestamp(row.updated_at),
    vote_counts_by_option: fromJson(row.vote_counts_by_option, null),
    voting_visibility: row.voting_visibility ?? 'public',
  };
}
