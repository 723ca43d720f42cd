import type { Seq } from '../../../clients/protocol';
import { memberIds } from '../channels/records';
import { type MessageRow, type Timeline, timelinesOf } from '../messages/records';
import type { Service } from '../service';
import { countUnread, findRead, type ReadRow, toRead } from './records';

/** A person's read state, begun with everything unread where there is none. */
export function openRead(service: Service, timeline: Timeline, userId: string): ReadRow {
  return (
    findRead(service, timeline, userId) ??
    (service.db.get(
      'INSERT INTO reads (cid, parent_id, user_id, unread, version) VALUES (?, ?, ?, ?, ?) RETURNING *',
      ...[timeline.cid, timeline.parent_id ?? '', userId],
      countUnread(service, timeline, userId, 0),
      service.journal.next().seq,
    ) as ReadRow)
  );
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
