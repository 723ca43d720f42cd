import type * as ExpoSqlite from 'expo-sqlite';
import pLimit from 'p-limit';
import type { SqliteBinding, SqliteHandle } from './types';

type Module = Pick<typeof ExpoSqlite, 'defaultDatabaseDirectory' | 'deleteDatabaseSync' | 'openDatabaseSync'>;
type Params = ExpoSqlite.SQLiteBindValue[];

// The module's shared connections would outlive a close, and with them an earlier key.
const OWN_CONNECTION = { useNewConnection: true };

/** A batch is mostly the same few statements, and preparing one is a trip to the native side. */
async function runAll(db: ExpoSqlite.SQLiteDatabase, list: [string, unknown[]][]) {
  const statements = new Map<string, ExpoSqlite.SQLiteStatement>();
  try {
    for (const [sql, params] of list) {
      const statement = statements.get(sql) ?? (await db.prepareAsync(sql));
      statements.set(sql, statement);
      await statement.executeAsync(params as Params);
    }
  } finally {
    // Finalising repeats the failure of the statement's last run.
    for (const statement of statements.values()) await statement.finalizeAsync().catch(() => {});
  }
}

/** By path. A connection that was only let go of would keep its file from being deleted. */
const openHandles = new Map<string, SqliteHandle>();

function open(sqlite: Module, { encryptionKey, location, name }: Parameters<SqliteBinding['open']>[0]) {
  const directory = `${sqlite.defaultDatabaseDirectory}/${location}`;
  const path = `${directory}/${name}`;
  openHandles.get(path)?.close();
  const db = sqlite.openDatabaseSync(name, OWN_CONNECTION, directory);
  // The key must come first, and a pragma takes no parameters.
  if (encryptionKey) db.execSync(`PRAGMA key = '${encryptionKey.replaceAll("'", "''")}'`);
  // Or the words of a deleted message stay in the file's free pages.
  db.execSync('PRAGMA secure_delete = ON');

  // One at a time: a statement that ran in the middle of a batch would become part of its transaction. The
  // module's exclusive transactions are no way out, since they open a second connection without the key.
  const inTurn = pLimit(1);

  let isOpen = true;
  const handle: SqliteHandle = {
    execute: (sql, params) => inTurn(async () => ({ rows: await db.getAllAsync(sql, params as Params) })),
    executeBatch: (list) => inTurn(() => db.withTransactionAsync(() => runAll(db, list))),
    close() {
      if (isOpen) db.closeSync();
      isOpen = false;
    },
    delete() {
      handle.close();
      sqlite.deleteDatabaseSync(name, directory);
    },
  };
  openHandles.set(path, handle);
  return handle;
}

export function createBinding(sqlite: Module): SqliteBinding {
  return {
    open: (options) => open(sqlite, options),
    isSQLCipher() {
      const db = sqlite.openDatabaseSync(':memory:', OWN_CONNECTION);
      try {
        return db.getAllSync('PRAGMA cipher_version').length > 0;
      } finally {
        db.closeSync();
      }
    },
  };
}
