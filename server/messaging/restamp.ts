import { CODE_LIFETIME } from '../circle/Circle';
import type { Shift } from '../core/leaps';
import { UNHELD_LIFETIME } from '../files/Files';
import { READ_LIFETIME, UNREAD_LIFETIME } from './reads/countdown';
import type { Service } from './service';

/** Every time of every table, of whichever service, but the one that a person chose. */
const TIMES = `SELECT t.name AS "table", c.name AS "column" FROM sqlite_schema t, pragma_table_info(t.name) c
  WHERE t.type = 'table' AND t.name != 'clock' AND c.type = 'REAL' AND c.name != 'remind_at'`;

/** By table: how long before its "expires_at" a row was stamped. */
const LIFETIMES: Record<string, string | number> = {
  messages: `iif(read_by_all, ${READ_LIFETIME}, ${UNREAD_LIFETIME})`,
  files: UNHELD_LIFETIME,
  codes: CODE_LIFETIME,
};

function moveColumns({ db }: Service, shift: Shift) {
  for (const { table, column } of db.all<{ table: string; column: string }>(TIMES)) {
    const stamped = column === 'expires_at' ? `expires_at - ${LIFETIMES[table]}` : column;
    db.run(`UPDATE ${table} SET ${column} = ${column} - @by WHERE ${stamped} > @since`, shift);
  }
}

/** The times in a column of JSON, where no other number is as large. */
function moveWithin({ db }: Service, table: string, column: string, { since, by }: Shift) {
  const isLater = (value: unknown) => typeof value === 'number' && value > since;
  const rows = db.column<number>(
    `SELECT rowid FROM ${table} WHERE EXISTS (
       SELECT 1 FROM json_tree(${column}) WHERE type IN ('integer', 'real') AND value > ?)`,
    since,
  );
  for (const row of rows) {
    const [text = ''] = db.column<string>(`SELECT ${column} FROM ${table} WHERE rowid = ?`, row);
    const moved = JSON.parse(text, (_key, value) => (isLater(value) ? value - by : value));
    db.run(`UPDATE ${table} SET ${column} = ? WHERE rowid = ?`, JSON.stringify(moved), row);
  }
}

/** Brings back what a wrong clock stamped, once that is put right. */
export function restamp(service: Service, shifts: Shift[]) {
  const { db, journal, sockets } = service;
  for (const shift of shifts) {
    moveColumns(service, shift);
    moveWithin(service, 'messages', 'body', shift);
    moveWithin(service, 'calls', 'state', shift);
  }
  // No record has a new version, so every client must load all anew.
  journal.beginEpoch();
  db.run('DELETE FROM past_epochs');
  db.afterCommit(() => sockets.cutAll());
}
