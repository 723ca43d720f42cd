import path from 'node:path';
import Sqlite from 'better-sqlite3';

/**
 * Keeps other servers out of the data folder until the result is called: a second one would take the first one's
 * running uploads for leftovers, and change rows without telling its clients. Node has no file locks, but SQLite's
 * are the system's own, which end with their process however it dies.
 */
export function lockFolder(folder: string): () => void {
  const lock = new Sqlite(path.join(folder, 'lock'), { timeout: 0 });
  try {
    lock.exec('PRAGMA journal_mode = MEMORY; BEGIN EXCLUSIVE');
  } catch (error) {
    lock.close();
    const isTaken = error instanceof Sqlite.SqliteError && error.code === 'SQLITE_BUSY';
    throw isTaken ? new Error(`Vinto is already running on ${folder}. Stop it, or set VINTO_DATA.`) : error;
  }
  return () => void lock.close();
}
