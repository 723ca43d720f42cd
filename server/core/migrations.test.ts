/*
 * Opens copies of a stored data folder with the present migrations and checks that nothing in it
 * is lost. Tests of the database alone compare `rowsIn` before and after a `Database` was opened,
 * since its constructor is what migrates. Others start a whole server on the copy and use it or
 * let its clock run. Whatever reads or writes the file directly does so with plain SQLite, which
 * migrates nothing.
 */
import { cpSync, mkdtempSync, readdirSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import Sqlite from 'better-sqlite3';
import { onTestFinished } from 'vitest';
import { startTestServer, TestClock } from '../testing';
import made from '../testing/first-release/made.json';
import { Database } from './Database';
import { DATABASE_FILE } from './dataFolder';
import { MIGRATIONS } from './migrations';

/** A made-up family's folder as the first release left it, with rows in every table. It is never made anew. */
function copyOfFirstRelease() {
  const dataFolder = mkdtempSync(path.join(tmpdir(), 'vinto-'));
  onTestFinished(() => rmSync(dataFolder, { recursive: true }));
  // Opening migrates the file in place, so each test works on its own copy.
  cpSync(path.join(__dirname, '..', 'testing', 'first-release', 'data'), dataFolder, { recursive: true });
  return { dataFolder, file: path.join(dataFolder, DATABASE_FILE) };
}

function rowsIn(file: string) {
  const sqlite = new Sqlite(file);
  const tables = sqlite.prepare("SELECT name FROM sqlite_schema WHERE type = 'table'").pluck().all();
  const rows = tables.map((table) => {
    const texts = sqlite
      .prepare(`SELECT * FROM "${table}"`)
      .all()
      .map((row) => JSON.stringify(row));
    // SQLite promises no order without ORDER BY, and a rebuilt table may return its rows in
    // another one. Sorted texts make the lists comparable.
    return [table, texts.sort().map((text) => JSON.parse(text))];
  });
  sqlite.close();
  return Object.fromEntries(rows);
}

/**
 * Where foreign keys are enforced, DROP TABLE first deletes the rows, which fails or takes
 * dependent rows along. The swap therefore shows whether migrations run in a way that spares them.
 */
const REBUILD = `
  CREATE TABLE rebuilt (id TEXT PRIMARY KEY, name TEXT, status TEXT, admin INTEGER);
  INSERT INTO rebuilt SELECT id, name, status, admin FROM people;
  DROP TABLE people;
  ALTER TABLE rebuilt RENAME TO people;`;

test.each([
  ['all later migrations', MIGRATIONS],
  ['one that rebuilds a table on which others depend', [...MIGRATIONS, REBUILD]],
])('every row of the first release outlasts %s', (_name, migrations) => {
  const { file } = copyOfFirstRelease();
  const before = rowsIn(file);
  // A table without rows would prove nothing about its migration.
  expect(Object.values(before)).not.toContainEqual([]);
  new Database(file, migrations).close();
  // Later migrations may add tables and columns, but each old value must be there and no table may
  // gain or lose a row.
  expect(rowsIn(file)).toMatchObject(before);
});

test('a migration that leaves rows without their parent is taken back', () => {
  const { file } = copyOfFirstRelease();
  const before = rowsIn(file);
  expect(() => new Database(file, [...MIGRATIONS, 'DELETE FROM people'])).toThrow('Nothing was changed.');
  // Equality is strict here: the valid migrations that ran before the failing one must be undone
  // as well.
  expect(rowsIn(file)).toEqual(before);
});

test('a family goes on where the first release left it', async () => {
  const { dataFolder } = copyOfFirstRelease();
  const clock = new TestClock();
  // The step is negative for a moment in the past, and takes a clock that starts at the present
  // back to when the data was made.
  await clock.advance(Date.parse(made.at) - Date.now());
  const server = await startTestServer({ dataFolder, clock, setupKey: made.setupKey });
  onTestFinished(() => server.close());

  const people = [];
  // Asks with each stored session, so a session that no longer counts shows up here. The spread
  // comes last, and what `me` returns replaces the fields before it.
  for (const session of Object.values(made.sessions))
    people.push({ chatToken: '', session, ...(await server.api('me', session)) });
  expect(people.map(({ name }) => name)).toEqual(Object.keys(made.sessions));

  const ann = people[0]!;
  const { channels } = await server.call(ann, 'queryChannels', { limit: 10, message_limit: 10 });
  expect(channels.map(({ page }) => page.messages.map(({ text }) => text))).toEqual([
    ['Just for you'],
    ['Dinner at six?', 'Yes', 'The table', 'Goodbye'],
  ]);
  const { channel, draft, page } = channels[1]!;
  expect(draft?.message?.text).toBe('Half a thought');
  expect(page.messages[0]).toMatchObject({ reply_count: 1, reactions: [{ type: 'love' }] });
  expect((await fetch(server.url + page.messages[2]?.attachments?.[0]?.image_url)).status).toBe(200);
  // Uploads that the database did not know would be taken for leftovers, so the number of files
  // shows that their rows still match.
  expect(readdirSync(path.join(dataFolder, 'files'))).toHaveLength(3);
  await server.call(ann, 'sendMessage', { cid: channel.cid, id: 'later', content: { text: 'Still here' } });
});

test('an update while the clock is wrong keeps in mind since when', () => {
  const { file } = copyOfFirstRelease();
  // Stops after the first 15 migrations, where the clock still has the two columns written below.
  // The later ones must turn them into one entry of `leaps`.
  new Database(file, MIGRATIONS.slice(0, 15)).close();
  new Sqlite(file).exec('UPDATE clock SET jumped_from = 1.8e18, jumped_to = 1.9e18').close();
  new Database(file).close();
  expect(JSON.parse(rowsIn(file).clock[0].leaps)).toEqual([{ from: 1.8e18, to: 1.9e18 }]);
});

test('what people had stored before an update counts until it goes', () => {
  const { file } = copyOfFirstRelease();
  const db = new Database(file);
  const counted = () => db.column<number>("SELECT bytes FROM stored_bytes WHERE user_id != ''");
  const reactors = db.column<string>(
    "SELECT DISTINCT value ->> 'user_id' FROM messages, json_each(body, '$.reactions')",
  );
  const authors = db.column<string>('SELECT DISTINCT user_id FROM messages');
  // Reactions are stored within a message's body but count for whoever reacted. The set counts a
  // person who did both once.
  expect(counted()).toHaveLength(new Set([...authors, ...reactors]).size);
  expect(Math.min(...counted())).toBeGreaterThan(0);
  db.run('DELETE FROM messages');
  // The absolute value also catches a count that fell below zero. With no rows left the maximum
  // would be -Infinity, so the rows must stay, at zero.
  expect(Math.max(...counted().map(Math.abs))).toBe(0);
  db.close();
});

test('of whoever was removed in an earlier release only the name stays', async () => {
  const { dataFolder, file } = copyOfFirstRelease();
  const { file_holders, journal, users } = rowsIn(file);
  const { id, image } = users.find((user: { image: string | null }) => user.image);
  // Sets only the mark of a removal and leaves picture and drafts in place, for the server to
  // clear.
  new Sqlite(file).exec(`UPDATE users SET deactivated_at = 1 WHERE id = '${id}'`).close();

  const clock = new TestClock();
  const server = await startTestServer({ dataFolder, clock });
  await clock.advance(3600_000);
  // The file is read only after closing, which waits for a repeated task that is under way.
  await server.close();
  const after = rowsIn(file);
  expect(after.drafts).toEqual([]);
  expect(after.file_holders).toHaveLength(file_holders.length - 1);
  const known = after.users.find((user: { id: string }) => user.id === id);
  expect(known).toMatchObject({ image: null, version: journal[0].seq + 1 });
  // Of a path such as `/files/a`, the third part is the name on disk, `a`.
  expect(readdirSync(path.join(dataFolder, 'files'))).not.toContain(image.split('/')[2]);
  // An open app is told anew of the chat with that person, where nobody can write any more.
  const direct = after.channels.find(({ pair }: { pair: string | null }) => pair);
  expect(direct.version).toBeGreaterThan(journal[0].seq);
});

test('the folder of a newer release is refused, and that release still opens it', () => {
  const { file } = copyOfFirstRelease();
  const newer = [...MIGRATIONS, 'CREATE TABLE novelties (id TEXT, name TEXT)'];
  new Database(file, newer).close();
  const before = rowsIn(file);
  // The refusal must come before anything is written, or the newer list could not open the file
  // again below.
  expect(() => new Database(file)).toThrow('written by a newer Vinto');
  new Database(file, newer).close();
  expect(rowsIn(file)).toEqual(before);
});
