import { UNHELD_LIFETIME } from '../files/Files';
import { READ_LIFETIME, UNREAD_LIFETIME } from './reads/countdown';
import type { Service } from './service';

/** Every time of every table, of whichever service, but for those that are meant to lie ahead. */
const STAMPS = `SELECT t.name AS "table", c.name AS "column" FROM sqlite_schema t, pragma_table_info(t.name) c
  WHERE t.type = 'table' AND t.name != 'clock' AND c.type = 'REAL' AND c.name NOT IN ('expires_at', 'remind_at')`;

/** Brings back what a wrong clock stamped in the future. All move by one amount, since they are compared. */
export function restamp({ db, clock, journal, sockets }: Service) {
  const now = clock.now();
  const values = { now, ahead: Math.max(0, journal.state.time - now) };
  for (const { table, column } of db.all<{ table: string; column: string }>(STAMPS))
    db.run(`UPDATE ${table} SET ${column} = min(${column} - @ahead, @now) WHERE ${column} > @now`, values);
  db.run(
    `UPDATE messages SET expires_at =
       min(expires_at, iif(read_by_all, ? + ${READ_LIFETIME}, created_at + ${UNREAD_LIFETIME}))`,
    now,
  );
  db.run('UPDATE files SET expires_at = min(expires_at, ?)', now + UNHELD_LIFETIME);
  db.run('DELETE FROM codes');
  // No record has a new version, so every client must load all anew.
  journal.beginEpoch();
  db.run('DELETE FROM past_epochs');
  db.afterCommit(() => void sockets.cutAll());
}
