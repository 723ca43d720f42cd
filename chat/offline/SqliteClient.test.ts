/*
 * Runs the database client and the storage object on a store file of their own per test, from
 * first creation to deletion. The client is one static object, so a test first calls useFile, then
 * sets the key getter or the binding loader, and only then initialises. Most checks read back rows
 * through the same client; those on encryption also look at the bytes of the file. The table at
 * the end needs no database, as it only sorts errors into unreadable and other ones.
 */
import { existsSync, writeFileSync } from 'node:fs';
import { DravelChat } from '../../clients/chat';
import { StoreFile } from '../../testing/offlineStore';
import { setBindingLoader } from './binding';
import { OfflineDB } from './OfflineDB';
import { SqliteClient } from './SqliteClient';
import { TABLE_NAMES } from './sql/schema';

/**
 * Registers the removal with the running test, so it has to be called inside a test and not at the
 * top of a describe block.
 */
function useFile(options?: { canEncrypt: boolean }) {
  const file = new StoreFile(options);
  onTestFinished(() => file.remove());
  return file;
}

// The failures provoked below are also printed by the client, which would clutter the test output.
beforeEach(() => {
  for (const level of ['error', 'log', 'warn'] as const)
    vi.spyOn(console, level).mockImplementation(() => {});
});
afterEach(() => void vi.restoreAllMocks());

/**
 * The words are what the encryption tests search for in the raw file.
 */
const addTask = () => SqliteClient.executeSql("INSERT INTO pendingTasks (type) VALUES ('secret words')");
const tasks = () => SqliteClient.executeSql('SELECT type FROM pendingTasks');

/**
 * Without a key the getter is cleared, so that one set by an earlier call in the same test does
 * not stay.
 */
function initializeWith(key?: string) {
  SqliteClient.getEncryptionKey = key ? async () => key : undefined;
  return SqliteClient.initializeDatabase();
}

test('a new file gets its tables and version, and keeps its rows from then on', async () => {
  useFile();
  expect(await SqliteClient.initializeDatabase()).toBe(true);
  await addTask();
  // The version now matches, so nothing is dropped and the row from the line before has to
  // survive.
  await SqliteClient.initializeDatabase();

  const names = await SqliteClient.executeSql("SELECT name FROM sqlite_master WHERE type = 'table'");
  // SQLite itself adds sqlite_sequence for AUTOINCREMENT columns. The comparison includes the
  // order, so tables are expected in the order of TABLE_NAMES.
  expect(names.map(({ name }) => name).filter((name) => name !== 'sqlite_sequence')).toEqual(TABLE_NAMES);
  expect(TABLE_NAMES).toHaveLength(15);
  expect(await SqliteClient.getUserPragmaVersion()).toBe(20);
  expect(await tasks()).toHaveLength(1);
});

// One version below the current 20 and one above: a newer file is emptied just like an older one.
test.each([19, 21])('a file of version %i is emptied, but for tables that are not ours', async (version) => {
  useFile();
  await SqliteClient.initializeDatabase();
  await addTask();
  // Dropping goes by TABLE_NAMES, so a table with another name has to stay, with its rows.
  await SqliteClient.executeSql('CREATE TABLE theirs AS SELECT 1 AS one');
  await SqliteClient.updateUserPragmaVersion(version);

  await SqliteClient.initializeDatabase();

  expect(await tasks()).toEqual([]);
  expect(await SqliteClient.getUserPragmaVersion()).toBe(20);
  expect(await SqliteClient.executeSql('SELECT * FROM theirs')).toEqual([{ one: 1 }]);
});

test('a batch is all or nothing, and a statement made meanwhile is no part of it', async () => {
  useFile();
  await SqliteClient.initializeDatabase();
  // Not awaited, so that the next statement is issued while the batch is still pending.
  const batch = SqliteClient.executeSqlBatch([
    ["INSERT INTO pendingTasks (type) VALUES ('batch')"],
    ["INSERT INTO messages (id, cid) VALUES ('m', 'no such channel')"],
  ]);
  // Had this insert joined the batch's transaction, the rollback would take it along.
  const single = addTask();

  // The second insert names a channel that does not exist, which only fails while foreign keys are
  // enforced. The first insert of the batch has to vanish with it.
  await expect(batch).rejects.toThrow(/^Queries failed: .*FOREIGN KEY/);
  await single;
  expect(await tasks()).toEqual([{ type: 'secret words' }]);
});

test('a closed database refuses all but an empty batch and a reset', async () => {
  useFile();
  const closed = 'Error: DB is not open or initialized.';
  // An empty batch returns before it asks for the handle, so it resolves even here.
  await SqliteClient.executeSqlBatch([]);
  await expect(SqliteClient.executeSqlBatch([['SELECT 1']])).rejects.toThrow(`Queries failed: ${closed}`);
  await expect(tasks()).rejects.toThrow(`Query failed: ${closed}: `);
  // Passed uncalled, because deleteDatabase throws synchronously instead of returning a rejected
  // promise.
  expect(SqliteClient.deleteDatabase).toThrow(`Error deleting DB: ${closed}`);
  expect(SqliteClient.closeDB).not.toThrow();

  // With no open database the reset skips the dropping and goes straight to initialising.
  await SqliteClient.resetDB();
  expect(await tasks()).toEqual([]);
});

describe('encryption', () => {
  test('with a key no word stands in the file, and the key is logged nowhere', async () => {
    const file = useFile({ canEncrypt: true });
    // The quote and the statement would break out of any SQL text into which the key was pasted
    // unescaped.
    const key = "it's; DROP TABLE users; --";
    const logger = vi.fn();
    SqliteClient.logger = logger;
    await initializeWith(key);
    await addTask();
    SqliteClient.closeDB();

    // A plain SQLite file starts with the words "SQLite format", so their absence shows that the
    // header is encrypted as well.
    expect([file.holds('secret words'), file.holds('SQLite format')]).toEqual([false, false]);
    await initializeWith(key);
    expect(await tasks()).toEqual([{ type: 'secret words' }]);
    expect(JSON.stringify(logger.mock.calls)).not.toContain(key);
  });

  test.each([
    ['the key changed', 'one', 'two'],
    ['it was turned off', 'one', undefined],
    ['it was turned on', undefined, 'one'],
  ])('when %s the file is unreadable until the app deletes it', async (_, before, after) => {
    const file = useFile({ canEncrypt: true });
    await initializeWith(before);
    await addTask();
    // Checks the starting point: the words are legible exactly when the file was written without a
    // key.
    expect(file.holds('secret words')).toBe(!before);

    // The initialisation rejects instead of resolving to false, and leaves the file in place,
    // because deleting it is the app's decision.
    await expect(initializeWith(after)).rejects.toMatchObject({ code: 'OFFLINE_DB_UNREADABLE' });
    expect(existsSync(file.path)).toBe(true);
    // Deleting goes through the handle, which is still set after the failed initialisation.
    SqliteClient.deleteDatabase();
    expect(await initializeWith(after)).toBe(true);
    expect(await tasks()).toEqual([]);
  });

  test('a key that was resolved ahead serves one opening', async () => {
    useFile({ canEncrypt: true });
    SqliteClient.getEncryptionKey = vi.fn(async () => 'key');
    await SqliteClient.preflightEncryption();
    await SqliteClient.initializeDatabase();
    // The preflight made the one call; the opening took the stored key and cleared it.
    expect(SqliteClient.getEncryptionKey).toHaveBeenCalledTimes(1);
    expect(SqliteClient.preflightedKey).toBeUndefined();
  });

  // One shared object, so that the table can expect the getter's own error as the cause.
  const locked = new Error('The key store is locked');
  test.each([
    ['a build that cannot encrypt', false, async () => 'key', 'SQLCIPHER_BUILD_MISSING', undefined],
    ['a getter that fails', true, () => Promise.reject(locked), 'ENCRYPTION_KEY_UNAVAILABLE', locked],
    ['an empty key', true, async () => '', 'ENCRYPTION_KEY_UNAVAILABLE', undefined],
  ])('with %s no file is made', async (_, canEncrypt, getKey, code, cause) => {
    const file = useFile({ canEncrypt });
    SqliteClient.getEncryptionKey = getKey;
    await expect(SqliteClient.initializeDatabase()).rejects.toMatchObject({
      name: 'SqliteClientError',
      code,
      cause,
    });
    // Both the build and the key are checked before the binding opens anything, so a failure
    // cannot leave an unencrypted file behind.
    expect(existsSync(file.path)).toBe(false);
  });
});

describe('the storage object', () => {
  test('keeps the error of a damaged file, until an initialisation succeeds', async () => {
    const file = useFile();
    await SqliteClient.initializeDatabase();
    SqliteClient.closeDB();
    // Overwrites the file with 1300 characters of text that lack the SQLite header.
    writeFileSync(file.path, 'No database. '.repeat(100));
    const db = new OfflineDB({ client: new DravelChat('key') });

    // Resolves despite the damage: the storage object keeps the error in a field instead of
    // rejecting.
    await db.init('ann');
    expect(db.initializationError?.code).toBe('OFFLINE_DB_UNREADABLE');
    SqliteClient.deleteDatabase();
    await db.init('ann');
    expect(db.initializationError).toBeUndefined();
    expect(await db.executeQuerySafely(() => db.getAllChannelCids(), { method: 'test' })).toEqual([]);
  });

  // The two texts take different paths in getBinding: the first counts as an absent package, the
  // second is thrown on. The storage object has to end in the same state for both.
  test.each(['Cannot find native module', 'Failed to install'])(
    'is ready, and out of use, when the binding fails with "%s"',
    async (text) => {
      useFile();
      // Setting a loader also discards the cached result, so this one is really called.
      setBindingLoader(() => {
        throw new Error(text);
      });
      const db = new OfflineDB({ client: new DravelChat('key') });
      const query = vi.fn();

      await db.init('ann');
      await db.executeQuerySafely(query, { method: 'test' });

      expect(db.state.getLatestValue()).toEqual({ initialized: true, userId: 'ann' });
      expect(db.initializationError).toBeUndefined();
      expect(query).not.toHaveBeenCalled();
      // Without the storage object the failure does reach the caller, since openDB loads the
      // binding outside its try block.
      if (text === 'Failed to install') await expect(SqliteClient.openDB()).rejects.toThrow(text);
    },
  );

  // The task is stored without any user having been initialised, so nothing tells whose it is.
  test('empties a store whose owner is unknown', async () => {
    useFile();
    await SqliteClient.initializeDatabase();
    await addTask();
    await new OfflineDB({ client: new DravelChat('key') }).init('ann');
    expect(await tasks()).toEqual([]);
  });
});

const coded = (code: number, message = 'Failed') => Object.assign(new Error(message), { code });
/**
 * Puts an error with code 26 under as many wrappers as asked for; nested(4) is a chain of five
 * errors.
 */
const nested = (depth: number): Error =>
  depth ? new Error('Wrapped', { cause: nested(depth - 1) }) : coded(26);

// The search reads five errors, so the code under four wrappers is found and the one under five is
// not. Code 5 and "locked" outweigh the words that speak of damage, and 261 must not pass for 26.
test.each([
  [coded(11), true],
  [nested(4), true],
  [nested(5), false],
  [coded(5, 'file is not a database'), false],
  [new Error('database is locked, or malformed'), false],
  [new Error('Error code \u001a: file is not a database'), true],
  ['SQLite error code: 11', true],
  ['SQLite code 261', false],
  [undefined, false],
])('whether %s is an unreadable database: %s', (error, isUnreadable) => {
  expect(SqliteClient.isUnreadableDbError(error)).toBe(isUnreadable);
});
