import type { PollRecord, PollVote, Seq, Whole } from '../../../clients/protocol';
import { Refused } from '../../core/errors';
import type { Service } from '../service';

export interface PollRow {
  id: string;
  cid: string;
  /** Null until the poll is sent. So long it is its creator's alone. */
  message_id: string | null;
  created_by_id: string;
  version: Seq;
  created_at: number;
  updated_at: number;
  body: string;
}

export interface VoteRow {
  id: string;
  poll_id: string;
  user_id: string;
  option_id: string;
  answer_text: string | null;
  created_at: number;
  updated_at: number;
}

/** The fields of a record that have no column. */
export type PollBody = Omit<PollRecord, keyof PollRow | 'votes'>;

/** In the place of an option's id, for a comment. */
export const COMMENT = '';

/** What stands after FROM for the polls that `@userId` may see, named `p`. */
const VISIBLE = `polls p JOIN members b USING (cid)
  WHERE b.user_id = @userId AND (p.message_id NOT NULL OR p.created_by_id = @userId)`;

export const pollBodyOf = (row: PollRow): PollBody => JSON.parse(row.body);

export const findPoll = ({ db }: Service, id: string) =>
  db.get<PollRow>('SELECT * FROM polls WHERE id = ?', id);

/** A poll of others' chats and one that does not exist are refused alike. */
export function requirePoll({ db }: Service, id: string, userId: string): PollRow {
  const row = db.get<PollRow>(`SELECT p.* FROM ${VISIBLE} AND p.id = @id`, { id, userId });
  if (!row) throw new Refused(404, 'That poll is no longer there.');
  return row;
}

/** This service translates nothing. */
type Vote = Omit<PollVote, 'answer_text_i18n'>;

/** The only way by which votes leave the service. Without `readerId`: as every member may see them. */
function votesOf(
  { db }: Service,
  id: string,
  { voting_visibility }: PollBody,
  readerId?: string,
): Whole<Vote>[] {
  return db.all<VoteRow>('SELECT * FROM poll_votes WHERE poll_id = ? ORDER BY updated_at', id).map((row) => ({
    id: row.id,
    user_id: voting_visibility === 'public' || row.user_id === readerId ? row.user_id : undefined,
    option_id: row.option_id === COMMENT ? undefined : row.option_id,
    answer_text: row.answer_text ?? undefined,
    created_at: row.created_at,
    updated_at: row.updated_at,
  }));
}

export function toPoll(service: Service, row: PollRow, readerId?: string): PollRecord {
  const { body: _, message_id, ...columns } = row;
  const body = pollBodyOf(row);
  const votes = votesOf(service, row.id, body, readerId);
  return { ...columns, message_id: message_id ?? undefined, ...body, votes };
}

export function pollOf(service: Service, id: string, readerId?: string): PollRecord | undefined {
  const row = findPoll(service, id);
  return row && toPoll(service, row, readerId);
}

export function* pollsSince(service: Service, userId: string, since: Seq) {
  const sql = `SELECT p.* FROM ${VISIBLE} AND p.version > @since`;
  for (const row of service.db.each<PollRow>(sql, { userId, since })) yield toPoll(service, row, userId);
}
