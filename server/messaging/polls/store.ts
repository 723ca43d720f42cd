import { DAY } from '../../core/clock';
import { Refused } from '../../core/errors';
import { memberIds } from '../channels/records';
import type { Service } from '../service';
import { type PollBody, type PollRow, pollBodyOf, requirePoll, toPoll } from './records';

/** Long enough to retry a message that failed. */
const UNSENT_LIFETIME = DAY;

export function insertPoll(
  service: Service,
  fields: Pick<PollRow, 'id' | 'cid' | 'created_by_id'>,
  body: PollBody,
) {
  return service.db.get(
    `INSERT INTO polls (id, cid, created_by_id, version, created_at, updated_at, body)
     VALUES (@id, @cid, @created_by_id, @seq, @time, @time, @body) RETURNING *`,
    { ...fields, ...service.journal.next(), body: JSON.stringify(body) },
  ) as PollRow;
}

/** After any change of a poll or its votes: gives it a new version and tells the members. Its message stays as it is. */
export function revisePoll(service: Service, old: PollRow, actorId: string, patch: Partial<PollBody> = {}) {
  const { db, journal } = service;
  const row = db.get(
    'UPDATE polls SET version = @seq, updated_at = @time, body = @body WHERE id = @id RETURNING *',
    { id: old.id, ...journal.next(), body: JSON.stringify({ ...pollBodyOf(old), ...patch }) },
  ) as PollRow;
  journal.publish([actorId], { type: 'poll.updated', poll: toPoll(service, row, actorId) });
  if (!row.message_id) return;
  const others = memberIds(service, row.cid).filter((userId) => userId !== actorId);
  journal.publish(others, { type: 'poll.updated', poll: toPoll(service, row) });
}

/** Binds the author's unsent poll to the message that is stored next, in the same write. */
export function attachPoll(
  service: Service,
  id: string,
  message: { id: string; cid: string; user_id: string },
) {
  const row = requirePoll(service, id, message.user_id);
  if (row.message_id || row.cid !== message.cid)
    throw new Refused(409, 'That poll belongs to another message.');
  const sql = 'UPDATE polls SET message_id = ?, version = ? WHERE id = ?';
  service.db.run(sql, message.id, service.journal.next().seq, id);
}

export function dropPollOf({ db }: Service, messageId: string) {
  db.run('DELETE FROM polls WHERE message_id = ?', messageId);
}

export function dropUnsentPolls({ db, clock }: Service) {
  db.run(
    'DELETE FROM polls WHERE message_id IS NULL AND created_at <= ?',
    clock.agesUpTo() - UNSENT_LIFETIME,
  );
}
