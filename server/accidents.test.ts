/*
 * Puts a server through what may go wrong around it: lost or damaged files, a full disk, restored
 * backups, an end in the middle of work, a reader that holds the database and renewed
 * certificates. The tests run servers on real folders, change the files on disk or fake the free
 * space, and then look at what people are answered. Where time matters, `pass` or `clock.advance`
 * moves it.
 */
import { execFileSync } from 'node:child_process';
import { once } from 'node:events';
import {
  existsSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  rmSync,
  writeFileSync,
} from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { connect as connectTls } from 'node:tls';
import Sqlite from 'better-sqlite3';
import { onTestFinished } from 'vitest';
import { RESERVE_BYTES } from './core/Disk';
import { DATABASE_FILE, PUSH_KEY_FILE } from './core/dataFolder';
import { createServer } from './createServer';
import { connect, startTestServer, TestCallSocket, TestClock } from './testing';
import { startFamily } from './testing/family';

function catchWarnings() {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  onTestFinished(() => warn.mockRestore());
  return warn;
}

test.each<[string, (file: string) => void]>([
  ['missing', (file) => rmSync(file)],
  ['empty', (file) => writeFileSync(file, '')],
  [
    'without tables',
    (file) => {
      rmSync(file);
      // Switching the journal mode writes a header, so the file is not empty and yet has no table.
      new Sqlite(file).exec('PRAGMA journal_mode = WAL').close();
    },
  ],
])('with the database %s nothing starts, and no upload is lost', async (_, damage) => {
  const { server, ann } = await startFamily();
  const address = await server.upload(ann);
  await server.stop();
  const backup = readFileSync(server.databaseFile);
  damage(server.databaseFile);
  // The second try shows that the first has left no new database behind that would pass.
  for (const _try of [1, 2]) await expect(server.start()).rejects.toThrow('missing or empty');
  writeFileSync(server.databaseFile, backup);
  await server.start();
  expect((await server.server!.app.inject(address)).statusCode).toBe(200);
});

test.each(['lock', DATABASE_FILE])('a start that may not write its %s names the folder', async (name) => {
  const dataFolder = mkdtempSync(path.join(tmpdir(), 'vinto-'));
  onTestFinished(() => rmSync(dataFolder, { recursive: true }));
  // The tests may run as root, who may write everything but this.
  mkdirSync(path.join(dataFolder, name));
  await expect(createServer({ dataFolder })).rejects.toThrow(`cannot write in ${dataFolder}`);
});

test.each(['short', '_'.repeat(43)])('a damaged push key, "%s", is named at the start', async (key) => {
  const { server } = await startFamily();
  await server.stop();
  const file = path.join(server.dataFolder, PUSH_KEY_FILE);
  writeFileSync(file, key);
  await expect(server.start()).rejects.toThrow(`${file} is damaged`);
  // Without the file the server starts again, so deleting a damaged key is a way out.
  rmSync(file);
  await server.start();
});

test('a disk that fills up takes first no files, then no words, and still lets them go', async () => {
  const { server, ann, ben, cleo, cid, say, texts, pass } = await startFamily();
  const warn = catchWarnings();
  const free = vi.spyOn(server.server!.context.disk, 'freeBytes');
  const hasSpare = () => existsSync(path.join(server.dataFolder, 'spare-room'));

  // Ten megabytes above the reserve leave room for the small upload, but not for one of twenty.
  free.mockReturnValue(RESERVE_BYTES + 10_000_000);
  await server.upload(ann);
  await expect(server.upload(ann, new Uint8Array(20_000_000))).rejects.toThrow('no room for more files');
  const { id } = await say(ann, 'Deleted');
  await say(ann, 'Aged');
  expect([hasSpare(), readdirSync(path.join(server.dataFolder, 'files')).length]).toEqual([true, 1]);

  free.mockReturnValue(0);
  await pass(0);
  expect([hasSpare(), warn.mock.calls.length]).toEqual([false, 1]);
  const line = await TestCallSocket.connect(server, ann);
  for (const growing of [
    () => say(ann, 'Too much'),
    () => server.call(ann, 'updateMessage', { message_id: id, content: { text: 'More' } }),
    () => server.call(ann, 'addReaction', { message_id: id, type: 'like', enforce_unique: true }),
    () => server.call(ann, 'saveDraft', { cid, message: { text: 'Dear' } }),
    () => server.call(ann, 'watchChannel', { id: 'new', member_ids: [ann.id], message_limit: 0 }),
    () => line.ask('getOrCreate', { cid: 'default:new', session_id: 'a' }),
  ])
    await expect(growing()).rejects.toThrow('server is full');
  // What only removes or marks must still work with nothing free, or nobody could make room.
  await server.call(ann, 'saveDraft', { cid });
  await server.call(ann, 'deleteMessage', { message_id: id, mode: 'hard' });
  for (const person of [ben, cleo]) await server.call(person, 'markRead', { cid });
  // Past the 12 hours after which read messages go. "Deleted" was removed by hand and "Aged" goes
  // by age, so both ways out work on a full disk.
  await pass(13);
  expect(await texts(ann)).toEqual([]);

  free.mockRestore();
  await say(ann, 'Room again');
  await pass(0);
  expect(hasSpare()).toBe(true);
});

test('a cursor holds across restarts, but not past the moment of a restored backup', async () => {
  const { server, ann, ben, say } = await startFamily();
  const before = await connect(server, ben);
  // As a backup tool does it, in the middle of a run.
  const backup = path.join(server.dataFolder, 'backup');
  new Sqlite(server.databaseFile).exec(`VACUUM INTO '${backup}'`).close();
  // Nothing was said since the copy was made, so the backup knows all that this cursor stands for.
  // The next two are taken after "Lost", which it lacks.
  const { cursor: early } = before;
  await say(ann, 'Lost');
  const { cursor: sameRun } = await before.drain();
  await server.restart();
  const { cursor: laterRun } = await connect(server, ben);
  await server.stop();
  writeFileSync(server.databaseFile, readFileSync(backup));
  await server.start();
  // Ten new messages carry the restored database on, so that the later cursors are not refused
  // merely for lying ahead of it.
  for (let count = 0; count < 10; count++) await say(ann, 'New');
  await server.restart();

  const resumed = [];
  for (const cursor of [early, sameRun, laterRun])
    resumed.push((await connect(server, ben, cursor)).welcome.resumed);
  expect(resumed).toEqual([true, false, false]);
});

test('a server that ends while it erases a deleted chat says nothing of it, and does the rest later', async () => {
  const { server, ann, cid, say, pass } = await startFamily();
  // So many messages are to outlast the answer to `deleteChannel`, so that the restart falls into
  // the erasing.
  await Promise.all(Array.from({ length: 1500 }, () => say(ann, 'Hello')));
  const error = vi.spyOn(console, 'error');
  onTestFinished(() => error.mockRestore());
  await server.call(ann, 'deleteChannel', { cid });
  await server.restart();
  await pass(0.02);
  expect(error).not.toHaveBeenCalled();
  expect(server.server!.context.db.all('SELECT 1 FROM messages')).toEqual([]);
});

test('a sweep does not wait for a backup tool that reads', async () => {
  const { server, ann, say, clock } = await startFamily();
  // `BEGIN` alone takes no lock; the first read opens the snapshot, which is then held until the
  // reader closes.
  const reader = new Sqlite(server.databaseFile).exec('BEGIN; SELECT count(*) FROM messages');
  onTestFinished(() => void reader.close());
  await say(ann, 'Hello');
  // Measured in real time, which the test clock does not move. better-sqlite3 by default waits
  // five seconds for a lock, and a wait of that length would exceed the limit.
  const start = performance.now();
  await clock.advance(0);
  expect(performance.now() - start).toBeLessThan(4000);
});

test('a renewed certificate is served without a restart, and a half renewed one is not', async () => {
  const folder = mkdtempSync(path.join(tmpdir(), 'vinto-'));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const tls = { certFile: path.join(folder, 'cert'), keyFile: path.join(folder, 'key') };
  // The certificate goes to its final place in any case, the key where it is told, which makes a
  // half renewal possible.
  const issue = (name: string, keyFile: string) => {
    const kind = 'req -x509 -nodes -newkey ec -pkeyopt ec_paramgen_curve:P-256'.split(' ');
    const names = ['-subj', `/CN=${name}`, '-keyout', keyFile, '-out', tls.certFile];
    execFileSync('openssl', [...kind, ...names], { stdio: 'ignore' });
  };
  issue('old', tls.keyFile);
  const clock = new TestClock();
  const server = await startTestServer({ tls, clock });
  onTestFinished(() => server.close());
  catchWarnings();
  async function served() {
    // The minute gives the server its chance to look at the files again. Each look needs a new
    // connection, since the certificate is shown in the handshake; being self-signed, it is not
    // verified.
    await clock.advance(60_000);
    const line = connectTls({ port: server.port, host: '127.0.0.1', rejectUnauthorized: false });
    await once(line, 'secureConnect');
    const { subject } = line.getPeerCertificate();
    line.end();
    return subject.CN;
  }

  issue('new', `${tls.keyFile}.new`);
  // The new certificate does not fit the old key still in place, so the old pair goes on being
  // served.
  expect(await served()).toBe('old');
  writeFileSync(tls.keyFile, readFileSync(`${tls.keyFile}.new`));
  expect(await served()).toBe('new');
});
