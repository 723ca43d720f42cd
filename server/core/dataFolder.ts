import { existsSync, readdirSync, statSync } from 'node:fs';
import path from 'node:path';
import Sqlite from 'better-sqlite3';

export const DATABASE_FILE = 'vinto.db';
export const SETUP_KEY_FILE = 'setup-key';
export const TOKEN_KEY_FILE = 'token-key';
export const PUSH_KEY_FILE = 'push-key';
export const FILES_FOLDER = 'files';

function holdsTables(file: string) {
  // Opening an empty database would already delete its write-ahead log.
  if (!existsSync(file) || statSync(file).size === 0) return false;
  const sqlite = new Sqlite(file);
  try {
    return sqlite.pragma('user_version', { simple: true }) !== 0;
  } finally {
    sqlite.close();
  }
}

/** A new database would know none of the uploads, and take them all for leftovers. */
export function refuseLostDatabase(folder: string) {
  const at = (name: string) => path.join(folder, name);
  const wasUsed =
    existsSync(at(TOKEN_KEY_FILE)) ||
    existsSync(at(SETUP_KEY_FILE)) ||
    (existsSync(at(FILES_FOLDER)) && readdirSync(at(FILES_FOLDER)).length > 0);
  if (wasUsed && !holdsTables(at(DATABASE_FILE))) {
    throw new Error(
      `${at(DATABASE_FILE)} is missing or empty, but the folder has been used. ` +
        'Put it back from a backup, or empty the folder to begin anew.',
    );
  }
}
