/*
 * Runs the server as a process of its own and ends it by signal or by force, then starts it again
 * on the same data folder to see what lasted. This covers what tests inside one process cannot:
 * printed output, exit codes, and writes cut off midway.
 */
import { existsSync, mkdtempSync, rmSync, statSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { createServer } from './createServer';
import { connect, spawnServer } from './testing';
import { startFamily } from './testing/family';

// A busy machine takes many seconds to start a process, and a test starts up to two: hence the long limits.

test('the setup key is printed at the first start only, is kept private, and a signal stops cleanly', async () => {
  const folder = mkdtempSync(path.join(tmpdir(), 'vinto-'));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const env = { PORT: '0', VINTO_DATA: folder, VINTO_SETUP_KEY: '' };
  const first = await spawnServer(env);
  expect(await first.end('SIGINT')).toBe(0);
  const key = /Setup key: (\S+)/.exec(first.output())![1]!;
  // The mask drops the file type and leaves the permissions.
  expect(statSync(path.join(folder, 'setup-key')).mode & 0o777).toBe(0o600);
  // SQLite removes this file when its last connection closes properly, so its absence shows a
  // clean stop.
  expect(existsSync(path.join(folder, 'vinto.db-wal'))).toBe(false);

  const second = await spawnServer(env);
  const { status } = await fetch(`http://127.0.0.1:${second.port}/api/setup`, {
    method: 'POST',
    headers: { 'content-type': 'application/json' },
    body: JSON.stringify({ key, name: 'Ann' }),
  }).finally(() => second.end('SIGTERM'));
  expect(status).toBe(200);
  expect(second.output()).not.toContain(key);
}, 120_000);

test('what was acknowledged or delivered survives kill -9 under load', async () => {
  const { server, ann, ben, cid, say } = await startFamily({ childProcess: true });
  const listener = await connect(server, ben);
  const acknowledged: string[] = [];
  const keepSending = async () => {
    // Ends only when a call fails, which the kill brings about.
    for (;;) acknowledged.push((await say(ann, 'Hello')).id);
  };
  const senders = Promise.allSettled(Array.from({ length: 16 }, keepSending));
  await expect.poll(() => acknowledged.length).toBeGreaterThan(100);
  await server.kill();
  // Once all senders have failed, the list can grow no more.
  await senders;
  await server.start();

  const stored: string[] = [];
  for (let after = 0, more = true; more; ) {
    const page = await server.call(ann, 'queryMessages', { cid, limit: 300, anchor: { after } });
    stored.push(...page.messages.map(({ id }) => id));
    [after, more] = [page.messages.at(-1)!.position, page.has_newer];
  }
  const delivered = listener.events.flatMap((event) =>
    event.type === 'message.new' ? event.message.id : [],
  );
  // Checked in one direction only: a message may be stored although its answer was lost in the
  // kill.
  expect([...acknowledged, ...delivered].filter((id) => !stored.includes(id))).toEqual([]);

  const { welcome } = await connect(server, ann, listener.cursor);
  // The restart began a new epoch, so resuming depends on the old one being remembered among the
  // past epochs.
  expect(welcome.resumed).toBe(true);
  expect(welcome.users.find(({ id }) => id === ben.id)).toMatchObject({ online: false });
}, 120_000);

test('a second server on the same data folder is refused before it touches anything', async () => {
  const { server, ann, ben } = await startFamily({ childProcess: true });
  await connect(server, ben);
  await expect(createServer({ dataFolder: server.dataFolder })).rejects.toThrow('already running');
  const { welcome } = await connect(server, ann);
  // Ben still being online shows that the refused start did not reset the running server's state.
  expect(welcome.users.find(({ id }) => id === ben.id)).toMatchObject({ online: true });
}, 120_000);
