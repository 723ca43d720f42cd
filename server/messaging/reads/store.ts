import type { Seq } from '../../../clients/protocol';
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

function saveAndTellReader(service: Service, row: ReadRow) {
  service.db.run(
    `UPDATE reads SET position = @position, last_read = @last_read, last_read_message_id = @last_read_message_id,
       last_delivered_at = @last_delivered_at, first_unread_message_id = @first_unread_message_id,
       unread = @unread, version = @version
     WHERE cid = @cid AND parent_id = @parent_id AND user_id = @user_id`,
    row,
  );
  service.journal.publish([row.user_id], { type: 'read.updated', read: toRead(service, row, row.user_id) });
}

/** Stores the row and tells its owner; of a channel's own state the other members learn too. */
export function publishRead(service: Service, row: ReadRow) {
  saveAndTellReader(service, { ...row, version: service.journal.next().seq });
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

/** After messages up to this position were deleted. The rows keep their version: the others see no change. */
export function recountUnread(service: Service, cid: string, position: Seq) {
  const sql = 'SELECT * FROM reads WHERE cid = ? AND position < ? AND unread > 0';
  for (const row of service.db.all<ReadRow>(sql, cid, position)) {
    const unread = countUnread(service, row, row.user_id, row.position);
    if (unread !== row.unread) saveAndTellReader(service, { ...row, unread });
  }
}
