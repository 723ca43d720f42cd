import type { Seq, TimestampNS } from '../../clients/protocol';
import type { Context } from '../context';
import { DAY, HOUR } from '../core/clock';
import { eraseDeletedChannels } from './channels/store';
import type { MessageRow } from './messages/records';
import { blankMessage, removeMessages } from './messages/store';
import { dropUnsentPolls } from './polls/store';
import type { Service } from './service';

export const SWEEP_EVERY_MS = 60_000;
const LISTED_FOR = DAY;
const MAX_LISTED = 5000;
const REWRITE_EVERY = HOUR;
const REMEMBERED_FOR = 30 * DAY;
// Small enough that other requests get their turn between two batches.
const BATCH = 500;

/** The messages that lately went from the person's chats. Every phone asks for them each minute. */
export const removedMessageIds = ({ db, clock }: Context, userId: string) =>
  db.column<string>(
    `SELECT r.id FROM members m CROSS JOIN removed_messages r INDEXED BY removed_by_version USING (cid)
     WHERE m.user_id = ? AND r.version >=
       (SELECT version FROM removed_messages WHERE removed_at > ? ORDER BY removed_at LIMIT 1)
     LIMIT ${MAX_LISTED}`,
    userId,
    clock.now() - LISTED_FOR,
  );

const HAS_THREAD = 'EXISTS (SELECT 1 FROM messages WHERE parent_id = m.id AND in_channel = 0)';

/** Gives whether more may be due. */
function removeBatch(service: Service) {
  const due = service.db.all<MessageRow & { has_thread: number }>(
    `SELECT *, ${HAS_THREAD} AS has_thread FROM messages m
     WHERE expires_at <= ? AND NOT (deleted_at NOT NULL AND has_thread) ORDER BY expires_at LIMIT ${BATCH}`,
    service.clock.agesUpTo(),
  );
  // Replies have a time of their own and are reached only through their parent: its words go, its place stays.
  for (const row of due) if (row.has_thread) blankMessage(service, row.id);
  const going = due.filter((row) => !row.has_thread);
  for (const cid of new Set(going.map((row) => row.cid))) {
    removeMessages(
      service,
      cid,
      going.filter((row) => row.cid === cid).map((row) => row.id),
    );
  }
  return due.length > 0;
}

/** Whoever was away for longer can no longer catch up. Gives whether more may be due. */
function forgetBatch({ db, clock }: Service) {
  const before = clock.agesUpTo() - REMEMBERED_FOR;
  const versions = [
    `removed_messages WHERE id IN
       (SELECT id FROM removed_messages WHERE removed_at <= ? ORDER BY removed_at LIMIT ${BATCH})`,
    `departures WHERE (user_id, cid) IN
       (SELECT user_id, cid FROM departures WHERE left_at <= ? ORDER BY left_at LIMIT ${BATCH})`,
  ].flatMap((rows) => db.column<Seq>(`DELETE FROM ${rows} RETURNING version`, before));
  if (versions.length === 0) return false;
  db.run('UPDATE journal SET horizon = max(horizon, ?)', Math.max(...versions));
  return true;
}

export function createSweep(service: Service) {
  const { db, clock, disk } = service;
  let rewriteAt: TimestampNS = 0;
  return async () => {
    disk.tend();
    while (await db.write(() => removeBatch(service)));
    // Left when the server ended.
    while (await db.write(() => eraseDeletedChannels(service)));
    while (await db.write(() => forgetBatch(service)));
    await db.write(() => dropUnsentPolls(service));
    // Not at every sweep: it holds up the server, and passes the whole database through the log.
    if (db.emptyLog() && clock.uptime() >= rewriteAt && disk.freeBytes() > 2 * db.bytes) {
      rewriteAt = clock.uptime() + REWRITE_EVERY;
      db.rewrite();
    }
  };
}
