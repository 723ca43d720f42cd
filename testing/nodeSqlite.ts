import { mkdirSync, rmSync } from 'node:fs';
import { createRequire } from 'node:module';
import path from 'node:path';
import { setImmediate as nextTurn } from 'node:timers/promises';
import type Database from 'better-sqlite3';
import { createBinding } from '../platform/sqlite/createBinding';

const require = createRequire(import.meta.url);

function rowsOf(statement: Database.Statement, params: unknown[] = []) {
  const values = params.map((value) => (typeof value === 'boolean' ? Number(value) : (value ?? null)));
  if (statement.reader) return statement.all(values);
  statement.run(values);
  return [];
}

function openDatabase(file: string, canEncrypt: boolean) {
  const Engine: typeof Database = require(canEncrypt ? 'better-sqlite3-multiple-ciphers' : 'better-sqlite3');
  const db = new Engine(file);
  if (canEncrypt) db.pragma("cipher = 'sqlcipher'");
  // As in the phone's build: whoever wants them has to ask.
  db.pragma('foreign_keys = OFF');
  return {
    execSync: (sql: string) => void db.exec(sql),
    // This build writes SQLCipher's format, but knows its version under another name.
    getAllSync: (sql: string) =>
      rowsOf(
        db.prepare(canEncrypt ? sql.replace('PRAGMA cipher_version', 'SELECT sqlite3mc_version()') : sql),
      ),
    getAllAsync: async (sql: string, params: unknown[]) => rowsOf(db.prepare(sql), params),
    async prepareAsync(sql: string) {
      const statement = db.prepare(sql);
      return {
        executeAsync: async (params: unknown[]) => rowsOf(statement, params),
        finalizeAsync: async () => {},
      };
    },
    async withTransactionAsync(task: () => Promise<void>) {
      db.exec('BEGIN');
      try {
        await task();
        // On a phone other work goes on during a transaction, and the app may be ended in it.
        await nextTurn();
        db.exec('COMMIT');
      } finally {
        if (db.inTransaction) db.exec('ROLLBACK');
      }
    },
    closeSync: () => void db.close(),
  };
}

/** The phone's binding on real files in `folder`: only the native module under it is Node's. */
export function nodeSqlite(folder: string, { canEncrypt = false } = {}) {
  const module = {
    defaultDatabaseDirectory: folder,
    deleteDatabaseSync: (name: string, directory: string) => rmSync(path.join(directory, name)),
    openDatabaseSync(name: string, _options: unknown, directory?: string) {
      if (directory) mkdirSync(directory, { recursive: true });
      return openDatabase(directory ? path.join(directory, name) : name, canEncrypt);
    },
  };
  return createBinding(module as unknown as Parameters<typeof createBinding>[0]);
}
