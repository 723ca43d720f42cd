/*
 * Opens the one SQLite database, brings its tables to the current version and runs statements on
 * it. initializeDatabase is the usual way in: it opens the file, compares versions, drops the
 * tables on a mismatch and creates what is absent. All state is in static fields, so names,
 * version, key getter and logger must be set before that call. Statements go through the shared
 * handle and fail until a database is open. Failures that need the app's decision are thrown as
 * SqliteClientError, while other failures of the initialisation end in false.
 */
import type { PreparedQuery, SqlValue } from '../../clients/chat';
import type { SqliteHandle } from '../../platform';
import { BINDING_PACKAGE, canHaveBinding, getBinding } from './binding';
import { DB_LOCATION, DB_NAME } from './constants';
import { SqliteClientError } from './SqliteClientError';
import { createCreateTableQuery, TABLE_NAMES } from './sql/schema';

/**
 * Resolving to undefined is a failure, not a wish for plaintext. An app that wants no encryption
 * leaves the getter unset.
 */
export type EncryptionKeyGetter = () => Promise<string | undefined>;
type Logger = (level: 'error' | 'info', message: string, details?: Record<string, unknown>) => void;

/**
 * Counts the outermost error too. The limit also ends the search when causes form a loop.
 */
const MOST_NESTED_ERRORS = 5;
const NOT_INSTALLED = `Please install "${BINDING_PACKAGE}" package to enable offline support`;
const NO_DATABASE = `${NOT_INSTALLED}. That works on phones only: a browser has no database for it`;
const KEY_PROVIDED = 'An offline database encryption key was provided but';
const KEY_GETTER = 'The offline database encryption key getter';
const UNREADABLE =
  'The offline database exists but could not be read. Usually the encryption key changed, or encryption was ' +
  'turned on or off while a database from the other mode was still on disk. Delete it with ' +
  'SqliteClient.deleteDatabase() and re-mount to rebuild from the server - everything in it is a cache, except ' +
  'queued offline actions, which are lost.';

/**
 * Throws instead of returning undefined, so that work on a closed database fails with a clear
 * message.
 */
function handle(): SqliteHandle {
  if (!SqliteClient.db) throw new Error('DB is not open or initialized.');
  return SqliteClient.db;
}

const whereabouts = () => ({ dbLocation: SqliteClient.dbLocation, dbname: SqliteClient.dbName });

function warn(message: string, error: unknown) {
  SqliteClient.logger?.('error', message, { error });
  console.error(`${message}: ${error}`);
}

/**
 * A binding that has no isSQLCipher function counts as unable to encrypt, as does one that answers
 * false.
 */
function assertCanEncrypt() {
  const binding = getBinding();
  if (binding?.isSQLCipher?.()) return;
  throw new SqliteClientError(
    'SQLCIPHER_BUILD_MISSING',
    binding
      ? `${KEY_PROVIDED} ${BINDING_PACKAGE} was not built with SQLCipher, so the key would be silently ignored ` +
          'and the offline database written in plaintext. Add "useSQLCipher": true to its plugin in app.json ' +
          'and rebuild, or stop providing a key.'
      : `${KEY_PROVIDED} "${BINDING_PACKAGE}" is not installed.`,
  );
}

/** The one place where the offline store touches SQLite. It holds a single database for the whole app. */
// biome-ignore lint/complexity/noStaticOnlyClass: apps set its fields, and know it as a class
export class SqliteClient {
  /**
   * Compared with the number in the file. Changing it empties the tables of existing files at
   * their next initialisation, queued actions included.
   */
  static dbVersion = 20;
  static dbName = DB_NAME;
  static dbLocation = DB_LOCATION;
  static db: SqliteHandle | undefined;
  static getEncryptionKey: EncryptionKeyGetter | undefined;
  /** Resolved ahead of opening; the next `openDB` uses it once. */
  static preflightedKey: string | undefined;
  /** For an app to set. Its details hold what is stored, but never the key. */
  static logger: Logger | undefined;

  /** Busy, locked, out of memory, read-only, I/O error, cannot open. */
  static TRANSIENT_CODES = new Set([5, 6, 7, 8, 10, 14]);
  /** Corrupt, not a database. */
  static UNREADABLE_CODES = new Set([11, 26]);
  /**
   * Applied to the message, for errors that carry no usable code.
   */
  static TRANSIENT_ERROR =
    /database is locked|SQLITE_BUSY|SQLITE_LOCKED|disk i\/o|SQLITE_IOERR|unable to open|SQLITE_CANTOPEN|out of memory|readonly/i;
  /**
   * The word boundary at the end keeps longer numbers out: "SQLite code 26" matches, "SQLite code
   * 261" does not.
   */
  static UNREADABLE_ERROR =
    /not a database|file is encrypted|malformed|NOTADB|SQLITE_CORRUPT|SQLite (error )?code:?\s*(26|11)\b/i;

  static getDbVersion = () => SqliteClient.dbVersion;

  /**
   * Changes nothing in an open file; the next initializeDatabase compares the new number.
   */
  static setDbVersion = (version: number) => {
    SqliteClient.dbVersion = version;
    return version;
  };

  /** Nothing without a getter. */
  static resolveEncryptionKey = async (): Promise<string | undefined> => {
    const { getEncryptionKey } = SqliteClient;
    if (!getEncryptionKey) return undefined;
    // Comes before the getter is called, so the app is not asked for a key that could not be used.
    assertCanEncrypt();
    const unavailable = (what: string, cause?: unknown) =>
      new SqliteClientError(
        'ENCRYPTION_KEY_UNAVAILABLE',
        `${KEY_GETTER} ${what}, so the database cannot be opened.`,
        { cause },
      );
    let key: string | undefined;
    try {
      key = await getEncryptionKey();
    } catch (error) {
      throw unavailable('threw', error);
    }
    // Catches undefined and the empty string. Further on, openDB would leave out such a key and
    // open the file unencrypted.
    if (!key) throw unavailable('resolved without a key');
    return key;
  };

  /**
   * Lets the app learn of a key problem before anything is opened. Without a getter it stores
   * undefined, and openDB goes on without a key.
   */
  static preflightEncryption = async (): Promise<void> => {
    try {
      SqliteClient.preflightedKey = await SqliteClient.resolveEncryptionKey();
    } catch (error) {
      // recordError logs and throws, so the line after it is reached only by errors of other
      // kinds.
      if (error instanceof SqliteClientError) SqliteClient.recordError(error);
      throw error;
    }
  };

  /** Fails only over the key; anything else is logged, and shows at the first statement. */
  static openDB = async (): Promise<void> => {
    // Stands outside the try block, so a broken binding rejects the call instead of ending as a
    // logged warning.
    const binding = getBinding();
    try {
      if (!binding) throw new Error(canHaveBinding() ? NOT_INSTALLED : NO_DATABASE);
      // A preflighted key saves a second call of the getter.
      const encryptionKey = SqliteClient.preflightedKey ?? (await SqliteClient.resolveEncryptionKey());
      // Cleared before the opening, so that a later one asks the getter again and picks up a
      // changed key.
      SqliteClient.preflightedKey = undefined;
      const { dbLocation: location, dbName: name } = SqliteClient;
      // Without a key the property is absent altogether, not present as undefined.
      SqliteClient.db = binding.open({ location, name, ...(encryptionKey && { encryptionKey }) });
      // SQLite keeps this setting per connection and not in the file, so it has to follow each
      // opening.
      await SqliteClient.db.execute('PRAGMA foreign_keys = ON', []);
    } catch (error) {
      if (error instanceof SqliteClientError) throw error;
      warn(`Error opening database ${SqliteClient.dbName}`, error);
    }
  };

  /**
   * Does not throw; a failure is only reported. The handle is cleared after a successful close, so
   * a failed one leaves it set.
   */
  static closeDB = (): void => {
    try {
      handle().close();
      SqliteClient.db = undefined;
    } catch (error) {
      warn(`Error closing database ${SqliteClient.dbName}`, error);
    }
  };

  /**
   * The row type is the caller's claim and is not checked. The original error is kept as the
   * cause, where sqliteResultCode can still find its code.
   */
  static executeSql = async <Row = Record<string, unknown>>(
    query: string,
    params: SqlValue[] = [],
  ): Promise<Row[]> => {
    try {
      const { rows = [] } = await handle().execute(query, params);
      return rows as Row[];
    } catch (error) {
      SqliteClient.logger?.('error', 'Sql single query failed', { error, query });
      throw new Error(`Query failed: ${error}: `, { cause: error });
    }
  };

  static executeSqlBatch = async (queries?: PreparedQuery[]): Promise<void> => {
    // Comes before the handle is asked for, so an empty batch succeeds on a closed database too.
    if (!queries?.length) return;
    try {
      // Fills in absent parameter lists in the caller's own arrays.
      for (const query of queries) query[1] ??= [];
      await handle().executeBatch(queries as [string, SqlValue[]][]);
    } catch (error) {
      SqliteClient.logger?.('error', 'SqlBatch queries failed', { error, queries });
      throw new Error(`Queries failed: ${error}`, { cause: error });
    }
  };

  /**
   * Names only the store's tables, so others in the same file stay. The file's version number is
   * not touched.
   */
  static dropTables = async (): Promise<void> => {
    SqliteClient.logger?.('info', 'Dropping tables', { tables: TABLE_NAMES });
    await SqliteClient.executeSqlBatch(TABLE_NAMES.map((table) => [`DROP TABLE IF EXISTS ${table}`, []]));
  };

  /** The way out of an unreadable database. Queued actions are lost with it. */
  static deleteDatabase = (): true => {
    SqliteClient.logger?.('info', 'deleteDatabase', whereabouts());
    try {
      // Needs a handle, so openDB has to come first, even for a file that then proves unreadable.
      handle().delete();
      return true;
    } catch (error) {
      SqliteClient.logger?.('error', 'Error deleting DB', { ...whereabouts(), error });
      throw new Error(`Error deleting DB: ${error}`);
    }
  };

  /**
   * The first statement of an initialisation whose failure is not swallowed, so an unreadable file
   * usually shows here.
   */
  static getUserPragmaVersion = async (): Promise<number> => {
    try {
      const { rows } = await handle().execute('PRAGMA user_version', []);
      SqliteClient.logger?.('info', 'getUserPragmaVersion', { result: rows });
      if (!rows?.[0]) throw new Error('The database named no version.');
      return rows[0].user_version as number;
    } catch (error) {
      console.log('Error getting user_version', error);
      throw new Error(`Querying for user_version failed: ${error}`, { cause: error });
    }
  };

  static updateUserPragmaVersion = async (version: number): Promise<void> => {
    SqliteClient.logger?.('info', `updateUserPragmaVersion to ${version}`);
    await handle().execute(`PRAGMA user_version = ${version}`, []);
  };

  /** A file of any other version is emptied, not migrated. False after a failure that the app cannot mend. */
  static initializeDatabase = async (): Promise<boolean> => {
    try {
      await SqliteClient.openDB();
      // A new file reports 0, so it takes this branch as well: 0 differs from 20, the drops find
      // nothing, and 20 is written.
      if ((await SqliteClient.getUserPragmaVersion()) !== SqliteClient.dbVersion) {
        SqliteClient.logger?.('info', 'DB version mismatch');
        await SqliteClient.dropTables();
        // Written after the drop. If the drop fails, the old number stays and the next start tries
        // again.
        await SqliteClient.updateUserPragmaVersion(SqliteClient.dbVersion);
      }
      SqliteClient.logger?.('info', 'create tables if not exists', { tables: TABLE_NAMES });
      // Runs at each start, not only after a mismatch, so tables that an interrupted start left
      // out are made up for.
      await SqliteClient.executeSqlBatch(TABLE_NAMES.flatMap(createCreateTableQuery));
      return true;
    } catch (error) {
      // recordError throws out of this catch block, so for these two kinds of error the method
      // rejects and never gets to the return of false.
      if (error instanceof SqliteClientError) SqliteClient.recordError(error);
      if (SqliteClient.isUnreadableDbError(error))
        SqliteClient.recordError(
          new SqliteClientError('OFFLINE_DB_UNREADABLE', UNREADABLE, { cause: error }),
        );
      console.log('Error initializing DB', error);
      SqliteClient.logger?.('error', 'Error initializing DB', { ...whereabouts(), error });
      return false;
    }
  };

  static resetDB = async (): Promise<void> => {
    SqliteClient.logger?.('info', 'resetDB');
    if (SqliteClient.db) {
      // The drop needs the open handle, so it has to come before the close.
      await SqliteClient.dropTables();
      SqliteClient.closeDB();
    }
    await SqliteClient.initializeDatabase();
  };

  /** The first numeric code on the error or on its causes. */
  static sqliteResultCode = (error?: unknown): number | undefined => {
    let current = error;
    for (let depth = 0; current && depth < MOST_NESTED_ERRORS; depth++) {
      const { cause, code } = current as { cause?: unknown; code?: unknown };
      // Codes that are text, such as those of SqliteClientError, are passed over and the search
      // goes on to the cause.
      if (typeof code === 'number') return code;
      current = cause;
    }
    return undefined;
  };

  /** Any sign of a passing fault wins: the app answers an unreadable database by deleting it. */
  static isUnreadableDbError = (error: unknown): boolean => {
    const text = (error as Error | undefined)?.message || String(error);
    // Zero stands for no code and is in neither set, so the message decides then.
    const code = SqliteClient.sqliteResultCode(error) ?? 0;
    if (SqliteClient.TRANSIENT_CODES.has(code) || SqliteClient.TRANSIENT_ERROR.test(text)) return false;
    return SqliteClient.UNREADABLE_CODES.has(code) || SqliteClient.UNREADABLE_ERROR.test(text);
  };

  /**
   * Never returns, so callers can rely on nothing after it being run.
   */
  static recordError = (error: SqliteClientError): never => {
    SqliteClient.logger?.('error', error.message, { tag: error.code });
    throw error;
  };
}
