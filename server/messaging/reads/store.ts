import { memberIds } from '../channels/records';
import { type MessageRow, type Timeline, timelinesOf } from '../messages/records';
import type { Service } from '../service';
import { countUnread, findRead, type ReadRow, toRead } from './records';

type Progress = Pick<ReadRow, 'position' | 'last_read' | 'last_read_message_id'>;

const NOTHING_READ: Progress = { position: 0, last_read: 0, last_read_message_id: null };

/** For somebody who leaves the chat: their read state goes with them, and they may come back. */
export function rememberRead({ db }: Service, cid: string, userId: string) {
  db.run(
    `REPLACE INTO former_reads SELECT cid, user_id, position, last_read, last_read_message_id FROM reads
     WHERE cid = ? AND parent_id = '' AND user_id = ?`,
    cid,
    userId,
  );
}

function formerRead({ db }: Service, { cid, parent_id }: Timeline, userId: string) {
  const sql =
    'SELECT position, last_read, last_read_message_id FROM former_reads WHERE cid = ? AND user_id = ?';
  return parent_id ? undefined : db.get<Progress>(sql, cid, userId);
}

/** A person's read state. Where there is none it begins with everything unread, or where they were when they left. */
export function openRead(service: Service, timeline: Timeline, userId: string): ReadRow {
  const known = findRead(service, timeline, userId);
  if (known) return known;
  const progress = formerRead(service, timeline, userId) ?? NOTHING_READ;
  return service.db.get(
    `INSERT INTO reads (cid, parent_id, user_id, position, last_read, last_read_message_id, unread, version)
     VALUES (@cid, @parent_id, @userId, @position, @last_read, @last_read_message_id, @unread, @version) RETURNING *`,
    {
      cid: timeline.cid,
      parent_id: timeline.parent_id ?? '',
      userId,
      ...progress,
      unread: countUnread(service, timeline, userId, progress.position),
      version: service.journal.next().seq,
    },
  ) as ReadRow;
}

const tellReader = (service: Service, row: ReadRow) =>
  service.journal.publish([row.user_id], { type: 'read.updated', read: toRead(service, row, row.user_id) });

/** Stores the row and tells its owner; of a channel's own state the other members learn too. */
export function publishRead(service: Service, changed: ReadRow) {
  const row = { ...changed, version: service.journal.next().seq };
  service.db.run(
    `UPDATE reads SET position = @position, last_read = @last_read, last_read_message_id = @last_read_message_id,
       last_delivered_at = @last_delivered_at, first_unread_message_id = @first_unread_message_id,
       unread = @unread, version = @version
     WHERE cid = @cid AND parent_id = @parent_id AND user_id = @user_id`,
    row,
  );
  tellReader(service, row);
  if (row.parent_id) return;
  const others = memberIds(service, row.cid).filter((userId) => userId !== row.user_id);
  service.journal.publish(others, { type: 'read.updated', read: toRead(service, row) });
}

/** The count is stored, so that showing it costs the same however much is unread. */
export function countAsUnread({ db }: Service, message: MessageRow) {
  for (const { cid, parent_id = '' } of timelinesOf(message)) {
    const sql = 'UPDATE reads SET unread = unread + 1 WHERE cid = ? AND parent_id = ? AND user_id != ?';
    db.run(sql, cid, parent_id, message.user_id);
  }
}

/**
 * Before a message goes, for everybody or for one reader. Like `countAsUnread` it looks at no other message. Gives the
 * changed rows, for `tellReaders` after the message's own event.
 */
export function countAsGone({ db }: Service, message: MessageRow, readerId: string | null = null): ReadRow[] {
  if (message.deleted_at) return [];
  const { id, position, user_id } = message;
  return timelinesOf(message).flatMap(({ cid, parent_id = '' }) =>
    db.all<ReadRow>(
      `UPDATE reads SET unread = unread - 1
       WHERE cid = @cid AND parent_id = @parent_id AND user_id = ifnull(@readerId, user_id)
         AND user_id != @user_id AND position < @position
         AND NOT EXISTS (SELECT 1 FROM deleted_for_me d WHERE d.message_id = @id AND d.user_id = reads.user_id)
       RETURNING *`,
      { cid, parent_id, readerId, user_id, position, id },
    ),
  );
}

/** The rows keep their version: the others see no change. */
export function tellReaders(service: Service, changed: ReadRow[]) {
  const latest = new Map(changed.map((row) => [`${row.parent_id} ${row.user_id}`, row]));
  for (const row of latest.values()) {
    // It may have gone with its thread.
    if (findRead(service, row, row.user_id)) tellReader(service, row);
  }
}
