/*
 * Looks up stored read states, counts and finds unread messages, and shapes rows into the records
 * that clients get. A row belongs to one person in one timeline, which is a channel or a thread.
 * Counting and finding share one condition, so they agree on what is unread. What a record
 * contains depends on who will read it.
 */
import type { ReadRecord, Seq, Whole } from '../../../clients/protocol';
import { type MessageRow, messagesOf, type Timeline } from '../messages/records';
import type { Service } from '../service';

export interface ReadRow {
  cid: string;
  /**
   * Empty for the channel itself, so that a plain comparison finds the row.
   */
  parent_id: string;
  user_id: string;
  /** Every message up to this one is read. */
  position: Seq;
  last_read: number;
  last_read_message_id: string | null;
  last_delivered_at: number | null;
  /**
   * Set by markUnread, and cleared when the person reads on.
   */
  first_unread_message_id: string | null;
  /**
   * Kept up to date by adding and subtracting as messages come and go, and counted afresh when the
   * position moves.
   */
  unread: number;
  version: Seq;
}

/**
 * Needs a query that names the messages `m`. At position 5, with 6 one's own, 7 from another and 8
 * deleted, the count is 1.
 */
const UNREAD = `m.position > @position AND m.user_id != @userId AND m.deleted_at IS NULL
  AND NOT EXISTS (SELECT 1 FROM deleted_for_me d WHERE d.message_id = m.id AND d.user_id = @userId)`;

export const findRead = ({ db }: Service, { cid, parent_id = '' }: Timeline, userId: string) =>
  db.get<ReadRow>(
    'SELECT * FROM reads WHERE cid = ? AND parent_id = ? AND user_id = ?',
    cid,
    parent_id,
    userId,
  );

/** All that this person may see in a channel: everybody's for the channel, and the own for its threads. */
export const readsOf = ({ db }: Service, cid: string, userId: string) =>
  db.all<ReadRow>("SELECT * FROM reads WHERE cid = ? AND (parent_id = '' OR user_id = ?)", cid, userId);

/**
 * Takes the position as an argument, because callers count before the row with that position is
 * stored.
 */
export function countUnread({ db }: Pick<Service, 'db'>, timeline: Timeline, userId: string, position: Seq) {
  const sql = `SELECT count(*) AS count FROM ${messagesOf(timeline)} AND ${UNREAD}`;
  return db.get<{ count: number }>(sql, { ...timeline, userId, position })?.count ?? 0;
}

/**
 * Starts from the stored position, or from 0 without a row, and creates none.
 */
function findUnread(service: Service, timeline: Timeline, userId: string, order: 'ASC' | 'DESC') {
  const sql = `SELECT * FROM ${messagesOf(timeline)} AND ${UNREAD} ORDER BY m.position ${order} LIMIT 1`;
  const position = findRead(service, timeline, userId)?.position ?? 0;
  return service.db.get<MessageRow>(sql, { ...timeline, userId, position });
}

export const firstUnread = (service: Service, timeline: Timeline, userId: string) =>
  findUnread(service, timeline, userId, 'ASC');

export const lastUnread = (service: Service, timeline: Timeline, userId: string) =>
  findUnread(service, timeline, userId, 'DESC');

type OwnFields = 'unread_messages' | 'first_unread_message_id';

/** Without `readerId`, as the other members see it. */
export function toRead(
  { journal }: Service,
  row: ReadRow,
  readerId?: string,
  version = journal.state.seq,
): ReadRecord {
  const read: Whole<Omit<ReadRecord, OwnFields>> = {
    cid: row.cid,
    user_id: row.user_id,
    parent_id: row.parent_id || undefined,
    last_read: row.last_read,
    last_read_message_id: row.last_read_message_id ?? undefined,
    last_delivered_at: row.last_delivered_at ?? undefined,
    version,
  };
  // The unread count and the mark are private, so anyone but the row's owner gets the record
  // without them.
  if (row.user_id !== readerId) return read;
  return {
    ...read,
    unread_messages: row.unread,
    first_unread_message_id: row.first_unread_message_id ?? undefined,
  };
}

/**
 * The journal's number is read once and given to all the records, in place of each row's own
 * version.
 */
export function channelReads(service: Service, cid: string, userId: string) {
  const { seq } = service.journal.state;
  return service.db
    .all<ReadRow>("SELECT * FROM reads WHERE cid = ? AND parent_id = ''", cid)
    .map((row) => toRead(service, row, userId, seq));
}
