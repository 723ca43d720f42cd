import { UNHELD_LIFETIME } from '../files/Files';
import { READ_LIFETIME, UNREAD_LIFETIME } from './reads/countdown';
import type { Service } from './service';

/** The times that order something, or start its ageing. */
const STAMPS = {
  sessions: ['created_at'],
  users: ['last_active'],
  channels: ['created_at'],
  members: ['created_at', 'pinned_at', 'last_sent_at'],
  messages: ['created_at', 'updated_at'],
  removed_messages: ['removed_at'],
  reads: ['last_read', 'last_delivered_at'],
  reminders: ['created_at', 'updated_at'],
  journal: ['time'],
};

/** Brings back what a wrong clock stamped in the future. All move by one amount, since they are compared. */
export function restamp({ db, clock, journal, sockets }: Service) {
  const now = clock.now();
  const values = { now, ahead: Math.max(0, journal.state.time - now) };
  for (const [table, columns] of Object.entries(STAMPS)) {
    for (const column of columns)
      db.run(`UPDATE ${table} SET ${column} = min(${column} - @ahead, @now) WHERE ${column} > @now`, values);
  }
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
