import type { MessageRecord, Seq, Whole } from '../../../clients/protocol';
import { Refused } from '../../core/errors';
import { pollOf } from '../polls/records';
import type { Service } from '../service';

export interface MessageRow {
  position: Seq;
  id: string;
  cid: string;
  user_id: string;
  parent_id: string | null;
  in_channel: number;
  quoted_message_id: string | null;
  version: Seq;
  created_at: number;
  updated_at: number;
  deleted_at: number | null;
  body: string;
  /** Only with `IS_HIDDEN`. */
  is_hidden?: number;
}

/** A column for whoever reads many messages `m` at once: whether `@userId` has deleted this one for themselves. */
export const IS_HIDDEN =
  'EXISTS (SELECT 1 FROM deleted_for_me d WHERE d.message_id = m.id AND d.user_id = @userId) AS is_hidden';

type FromElsewhere = 'quoted_message' | 'poll' | 'deleted_for_me';

/** The fields of a record that have no column. */
export type MessageBody = Omit<MessageRecord, keyof MessageRow | 'type' | FromElsewhere>;
type Columns = Omit<MessageRecord, keyof MessageBody | FromElsewhere>;

/** One run of messages: a channel's own, or with `parent_id` those of a thread. */
export interface Timeline {
  cid: string;
  parent_id?: string;
}

/** What stands after FROM for the messages of a timeline, named `m`; it takes the timeline as named values. */
export const messagesOf = ({ parent_id }: Timeline) =>
  parent_id
    ? 'messages m INDEXED BY messages_in_thread WHERE m.parent_id = @parent_id AND m.cid = @cid'
    : 'messages m INDEXED BY messages_in_channel WHERE m.cid = @cid AND m.in_channel = 1';

/** A reply that is also sent to the channel stands in two. */
export const timelinesOf = ({ cid, parent_id, in_channel }: MessageRow): Timeline[] => [
  ...(in_channel ? [{ cid }] : []),
  ...(parent_id ? [{ cid, parent_id }] : []),
];

export const bodyOf = (row: Pick<MessageRow, 'body'>): MessageBody => JSON.parse(row.body);

export const findMessage = ({ db }: Service, id: string) =>
  db.get<MessageRow>('SELECT * FROM messages WHERE id = ?', id);

export function findMessageIn(service: Service, cid: string, id?: string | null) {
  const row = id ? findMessage(service, id) : undefined;
  return row?.cid === cid ? row : undefined;
}

export const messageGone = () => new Refused(404, 'That message is no longer there.');

/** A message of others' chats and one that does not exist are refused alike. */
export function requireMessage({ db }: Service, id: string, userId: string): MessageRow {
  const sql = 'SELECT m.* FROM messages m JOIN members b USING (cid) WHERE m.id = ? AND b.user_id = ?';
  const row = db.get<MessageRow>(sql, id, userId);
  if (!row) throw messageGone();
  return row;
}

export function requireUndeleted(service: Service, id: string, userId: string): MessageRow {
  const row = requireMessage(service, id, userId);
  if (row.deleted_at) throw new Refused(404, 'That message was deleted.');
  return row;
}

/** All that a deleted message keeps: its place in a thread. */
export const remainsOf = ({
  show_in_channel,
  reply_count,
  thread_participant_ids,
}: MessageBody): MessageBody => ({
  show_in_channel,
  reply_count,
  thread_participant_ids,
});

const withoutQuote = (row: MessageRow, body = bodyOf(row)): Whole<Columns> & MessageBody => ({
  id: row.id,
  cid: row.cid,
  type: row.deleted_at ? 'deleted' : 'regular',
  user_id: row.user_id,
  position: row.position,
  version: row.version,
  created_at: row.created_at,
  updated_at: row.updated_at,
  deleted_at: row.deleted_at ?? undefined,
  parent_id: row.parent_id ?? undefined,
  quoted_message_id: row.quoted_message_id ?? undefined,
  ...body,
});

function withPoll(service: Service, message: MessageRecord, readerId?: string): MessageRecord {
  return message.poll_id ? { ...message, poll: pollOf(service, message.poll_id, readerId) } : message;
}

/** Without what other people add to a message. A quote doesn't show it, so the quoting one gets no new version for it. */
function writtenPartOf(row: MessageRow): MessageBody {
  const { reactions, played_by, pinned_by_id, pinned_at, reply_count, thread_participant_ids, ...written } =
    bodyOf(row);
  return written;
}

/** A quote is read from its message each time and never copied, so deleted words live on nowhere. */
export function quoteOf(service: Service, cid: string, id?: string | null) {
  const quoted = findMessageIn(service, cid, id);
  if (!quoted) return undefined;
  const written = writtenPartOf(quoted);
  const updated_at = written.message_text_updated_at ?? quoted.created_at;
  // What the quote itself quotes can go without the quoting message getting a new version.
  return withPoll(service, withoutQuote({ ...quoted, quoted_message_id: null, updated_at }, written));
}

/** As every member sees it. With `readerId`, an anonymous poll names that person's votes. */
export function toMessage(service: Service, row: MessageRow, readerId?: string): MessageRecord {
  const message = withPoll(service, withoutQuote(row), readerId);
  if (!row.quoted_message_id) return message;
  const quoted_message = quoteOf(service, row.cid, row.quoted_message_id);
  return { ...message, quoted_message, quoted_message_id: quoted_message?.id };
}

export function toMessageFor(service: Service, row: MessageRow, userId: string): MessageRecord {
  const sql = 'SELECT deleted_at, version FROM deleted_for_me WHERE message_id = ? AND user_id = ?';
  const own =
    row.is_hidden !== 0 && service.db.get<{ deleted_at: number; version: Seq }>(sql, row.id, userId);
  if (!own) return toMessage(service, row, userId);
  const version = Math.max(row.version, own.version);
  const deleted = { ...row, deleted_at: own.deleted_at, version, quoted_message_id: null };
  return { ...withoutQuote(deleted, remainsOf(bodyOf(row))), deleted_for_me: true };
}

/** The message that a thread hangs on, if given in this channel. */
export function requireThread(service: Service, parentId: string, userId: string, cid?: string): MessageRow {
  const parent = requireMessage(service, parentId, userId);
  if (cid && parent.cid !== cid) throw messageGone();
  if (parent.parent_id) throw new Refused(400, 'A reply cannot have a thread of its own.');
  return parent;
}
