import type { Change, MessageRecord } from '../../../clients/protocol';
import { noteDeparture } from '../channels/departures';
import { memberIds } from '../channels/records';
import { refreshDraftsQuoting } from '../drafts';
import { ANSWER_LENGTH } from '../paging';
import { dropPollOf } from '../polls/store';
import { UNREAD_LIFETIME } from '../reads/countdown';
import type { ReadRow } from '../reads/records';
import { countAsGone, countAsUnread, tellReaders } from '../reads/store';
import { dropRemindersOn } from '../reminders';
import type { Service } from '../service';
import { unlessEmpty } from './content';
import {
  bodyOf,
  findMessage,
  type MessageBody,
  type MessageRow,
  remainsOf,
  toMessage,
  toMessageFor,
} from './records';

type NewMessage = Pick<MessageRow, 'id' | 'cid' | 'user_id' | 'parent_id' | 'quoted_message_id'>;
type Announce = (message: MessageRecord) => Change;

const MAX_REFRESHED_QUOTES = 200;
const ERASED_AT_ONCE = 100;
export const MAX_REMOVED_REPLIES = 500;

const asUpdate: Announce = (message) => ({ type: 'message.updated', message });

function publish(service: Service, row: MessageRow, announce: Announce) {
  const message = toMessage(service, row);
  const members = memberIds(service, row.cid);
  // Its author can vote in a poll before it is sent. Their other phones hear whose vote that is only with the message.
  const author = message.poll && members.find((id) => id === row.user_id);
  if (author) service.journal.publish([author], announce(toMessage(service, row, author)));
  service.journal.publish(author ? members.filter((id) => id !== author) : members, announce(message));
  return message;
}

function holdFiles({ files }: Service, id: string, { attachments = [] }: MessageBody = {}) {
  files.hold(
    `message:${id}`,
    attachments.flatMap((one) => [one.image_url, one.thumb_url, one.asset_url]),
  );
}

/** The ids of all that quotes these messages, or nothing where telling of each would flood the members' sockets. */
function quotesOf({ db }: Service, messageIds: string[]): string[] | undefined {
  const quoting = db.all<{ id: string; length: number }>(
    `SELECT m.id, octet_length(m.body) + ifnull(octet_length(q.body), 0) AS length
     FROM messages m LEFT JOIN messages q ON q.id = m.quoted_message_id
     WHERE m.quoted_message_id IN (SELECT value FROM json_each(?)) LIMIT ${MAX_REFRESHED_QUOTES + 1}`,
    JSON.stringify(messageIds),
  );
  const length = quoting.reduce((sum, quote) => sum + quote.length, 0);
  const areTooMany = quoting.length > MAX_REFRESHED_QUOTES || length > ANSWER_LENGTH;
  return areTooMany ? undefined : quoting.map(({ id }) => id);
}

/** Has the members load the chat anew. */
function resetChannel(service: Service, cid: string) {
  const members = memberIds(service, cid);
  for (const userId of members) noteDeparture(service, cid, userId);
  service.journal.publish(members, { type: 'channel.reset', cid });
}

/** Whatever quotes a message shows its words as they are now, or loses the quote when it is gone. */
function refreshQuotesOf(service: Service, cid: string, messageIds: string[]) {
  const { db, journal } = service;
  const quoting = quotesOf(service, messageIds);
  if (!quoting) resetChannel(service, cid);
  for (const id of quoting ?? []) {
    const sql = 'UPDATE messages SET version = ? WHERE id = ? RETURNING *';
    publish(service, db.get(sql, journal.next().seq, id) as MessageRow, asUpdate);
  }
  for (const id of messageIds) refreshDraftsQuoting(service, cid, id);
}

/** Stores `row` with its body changed by `patch`, tells the members, and gives the stored row. */
export function reviseMessage(service: Service, old: MessageRow, patch: MessageBody, announce = asUpdate) {
  const { seq, time } = service.journal.next();
  const row = { ...old, version: seq, updated_at: time, body: JSON.stringify({ ...bodyOf(old), ...patch }) };
  service.db.run(
    `UPDATE messages SET version = @version, updated_at = @updated_at, deleted_at = @deleted_at,
       quoted_message_id = @quoted_message_id, body = @body WHERE position = @position`,
    row,
  );
  service.index.note(row);
  publish(service, row, announce);
  return row;
}

/** The same for a change of what its author wrote, which quotes show too. */
export function rewriteMessage(service: Service, old: MessageRow, body: MessageBody) {
  const { id, cid } = reviseMessage(service, old, body);
  holdFiles(service, id, body);
  refreshQuotesOf(service, cid, [id]);
}

function recountReplies(service: Service, parentId: string | null) {
  const parent = parentId && findMessage(service, parentId);
  if (!parent) return;
  const sql = 'SELECT user_id FROM messages WHERE parent_id = ? AND deleted_at IS NULL ORDER BY position';
  const authors = service.db.column<string>(sql, parentId);
  reviseMessage(service, parent, {
    reply_count: authors.length || undefined,
    thread_participant_ids: unlessEmpty([...new Set(authors)]),
  });
}

/** Without reading the other replies, so that one more costs the same in a thread of any length. */
function countReply(service: Service, { parent_id, user_id }: MessageRow) {
  const parent = parent_id && findMessage(service, parent_id);
  if (!parent) return;
  const { reply_count = 0, thread_participant_ids = [] } = bodyOf(parent);
  reviseMessage(service, parent, {
    reply_count: reply_count + 1,
    thread_participant_ids: [...new Set([...thread_participant_ids, user_id])],
  });
}

export function insertMessage(service: Service, fields: NewMessage, body: MessageBody): MessageRecord {
  const { seq, time } = service.journal.next();
  const row: MessageRow = {
    ...fields,
    position: seq,
    version: seq,
    in_channel: Number(!fields.parent_id || body.show_in_channel === true),
    created_at: time,
    updated_at: time,
    deleted_at: null,
    body: JSON.stringify(body),
  };
  service.db.run(
    `INSERT INTO messages (position, id, cid, user_id, parent_id, in_channel, quoted_message_id, version,
       created_at, updated_at, expires_at, body)
     VALUES (@position, @id, @cid, @user_id, @parent_id, @in_channel, @quoted_message_id, @version,
       @created_at, @updated_at, @created_at + ${UNREAD_LIFETIME}, @body)`,
    row,
  );
  service.index.note(row);
  if (body.attachments) holdFiles(service, row.id, body);
  countAsUnread(service, row);
  const message = publish(service, row, (message) => ({ type: 'message.new', message }));
  countReply(service, row);
  return message;
}

/** Leaves the mark of a deleted message in its place. */
export function blankMessage(service: Service, id: string) {
  const row = findMessage(service, id);
  if (!row || row.deleted_at) return;
  const changedCounts = countAsGone(service, row);
  const blank = { ...row, deleted_at: service.clock.now(), quoted_message_id: null, body: '{}' };
  rewriteMessage(service, blank, remainsOf(bodyOf(row)));
  dropRemindersOn(service, row.id);
  dropPollOf(service, row.id);
  recountReplies(service, row.parent_id);
  tellReaders(service, changedCounts);
}

export function hideMessage(service: Service, row: MessageRow, userId: string) {
  const changedCounts = countAsGone(service, row, userId);
  const { seq, time } = service.journal.next();
  service.db.run('INSERT OR IGNORE INTO deleted_for_me VALUES (?, ?, ?, ?)', row.id, userId, time, seq);
  service.journal.publish([userId], asUpdate(toMessageFor(service, row, userId)));
  tellReaders(service, changedCounts);
}

/** Takes messages of one channel away without a trace. Replies that show only in its thread go with a message. */
export function removeMessages(service: Service, cid: string, ids: string[]) {
  const { db, journal } = service;
  const sql = 'SELECT * FROM messages WHERE id = @id OR (parent_id = @id AND in_channel = 0)';
  const rememberId = `INSERT INTO removed_messages (id, cid, removed_at, version, user_id) VALUES (?, ?, ?, ?, ?)
    ON CONFLICT DO UPDATE SET removed_at = excluded.removed_at, version = excluded.version`;
  const removed: MessageRow[] = [];
  const changedCounts: ReadRow[] = [];
  const { seq, time } = journal.next();
  for (const id of ids) {
    for (const row of db.all<MessageRow>(sql, { id })) {
      changedCounts.push(...countAsGone(service, row));
      holdFiles(service, row.id);
      dropRemindersOn(service, row.id);
      db.run('DELETE FROM messages WHERE position = ?', row.position);
      db.run('DELETE FROM reads WHERE cid = ? AND parent_id = ?', cid, row.id);
      db.run('DELETE FROM drafts WHERE cid = ? AND parent_id = ?', cid, row.id);
      db.run(rememberId, row.id, cid, time, seq, row.user_id);
      service.index.forget(row);
      removed.push(row);
    }
  }
  const message_ids = removed.map((row) => row.id);
  journal.publish(memberIds(service, cid), { type: 'message.removed', cid, message_ids });
  refreshQuotesOf(service, cid, message_ids);
  for (const parentId of new Set(removed.map((row) => row.parent_id))) recountReplies(service, parentId);
  tellReaders(service, changedCounts);
}

/** For its author. Thousands of replies would hold everybody up: the next sweep takes them in batches, and then it. */
export function removeMessage(service: Service, { id, cid }: MessageRow) {
  const ofThread = 'parent_id = @id AND in_channel = 0';
  const replies = `SELECT position FROM messages WHERE ${ofThread} LIMIT ${MAX_REMOVED_REPLIES + 1}`;
  if (service.db.column(replies, { id }).length <= MAX_REMOVED_REPLIES)
    return removeMessages(service, cid, [id]);
  blankMessage(service, id);
  // Nobody who reads them now gives them more time.
  const expire = `UPDATE messages SET expires_at = 0, read_by_all = 1 WHERE id = @id OR (${ofThread})`;
  service.db.run(expire, { id });
}

/** A batch of a deleted channel's: nobody is left to tell. Gives whether there may be more. */
export function eraseMessagesOf(service: Service, cid: string): boolean {
  const ids = service.db.column<string>(
    `DELETE FROM messages WHERE position IN
       (SELECT position FROM messages WHERE cid = ? LIMIT ${ERASED_AT_ONCE}) RETURNING id`,
    cid,
  );
  for (const id of ids) holdFiles(service, id);
  service.index.forgetChat(cid);
  return ids.length === ERASED_AT_ONCE;
}
