import { DAY } from '../core/clock';
import type { Database } from '../core/Database';
import { removeMessages } from './messages/store';
import type { Service } from './service';

export const SWEEP_EVERY_MS = 60_000;
const REMEMBERED_FOR = 30 * DAY;
// Small enough that other requests get their turn between two batches.
const BATCH = 500;

/** The messages that lately went from the person's chats. */
export const removedMessageIds = (db: Database, userId: string) =>
  db.column<string>(
    'SELECT r.id FROM members m JOIN removed_messages r USING (cid) WHERE m.user_id = ?',
    userId,
  );

/** Gives whether more may be due. */
function removeBatch(service: Service) {
  const due = service.db.all<{ cid: string; ids: string }>(
    `SELECT cid, json_group_array(id) AS ids
     FROM (SELECT cid, id FROM messages WHERE expires_at <= ? ORDER BY expires_at LIMIT ${BATCH}) GROUP BY cid`,
    service.clock.now(),
  );
  for (const { cid, ids } of due) removeMessages(service, cid, JSON.parse(ids));
  return due.length > 0;
}

function forgetOldRemovals({ db, clock }: Service) {
  const before = clock.now() - REMEMBERED_FOR;
  db.run(
    `UPDATE journal SET horizon = max(horizon,
       coalesce((SELECT max(version) FROM removed_messages WHERE removed_at <= ?), 0))`,
    before,
  );
  db.run('DELETE FROM removed_messages WHERE removed_at <= ?', before);
}

export async function sweep(service: Service) {
  const { db } = service;
  while (await db.write(() => removeBatch(service)));
  await db.write(() => forgetOldRemovals(service));
  db.emptyLog();
}
