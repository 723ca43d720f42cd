import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import Sqlite from 'better-sqlite3';
import { ROOT } from '../scripts/run.mjs';
import { DATABASE_FILE } from '../server/core/dataFolder';
import { reservePort } from '../testing/reservePort';

/** Types a command into a shell in a terminal of its own, and waits for the server. */
async function startByHand(command: string) {
  const { port, release } = await reservePort();
  const dataFolder = mkdtempSync(path.join(tmpdir(), 'vinto-'));
  const env = { ...process.env, HOST: '', PORT: `${port}`, VINTO_DATA: dataFolder, VINTO_RELAY_PORT: '0' };
  const terminal = spawn('script', ['-qc', 'bash --norc -i', '/dev/null'], { cwd: ROOT, env });
  let output = '';
  terminal.stdout.on('data', (chunk) => {
    output += chunk;
  });
  // What a shell starts in the background has a process group of its own.
  terminal.stdin.write(`${command}\necho "Group $!."\n`);
  const kill = () => {
    const [, group] = /Group (\d+)\./.exec(output) ?? [];
    if (group) process.kill(-group, 'SIGTERM');
  };

  const ask = () =>
    fetch(`http://127.0.0.1:${port}/api/me`, { headers: { authorization: 'Bearer mine' } }).then(
      ({ status }) => status,
      () => 'gone',
    );
  onTestFinished(async () => {
    terminal.kill('SIGKILL');
    try {
      kill();
    } catch {
      // It has ended.
    }
    await expect.poll(ask).toBe('gone');
    rmSync(dataFolder, { recursive: true, maxRetries: 9 });
    release();
  });
  // Nobody has set it up.
  await expect.poll(ask, { timeout: 60_000 }).toBe(503);
  return { terminal, ask, kill, databaseFile: path.join(dataFolder, DATABASE_FILE) };
}

test.each([
  ['whose admin logs out', 'npm start &', 'exit\n'],
  ['whose terminal breaks off', 'npm start &', undefined],
  ['whose log has no room', 'npm start > /dev/full 2>&1 &', 'exit\n'],
])('a server in the background %s goes on, until it is told to stop', async (_, command, farewell) => {
  const { terminal, ask, kill, databaseFile } = await startByHand(command);
  if (farewell) terminal.stdin.write(farewell);
  else terminal.kill('SIGKILL');
  await once(terminal, 'close');
  // Each answer is a failure that the server logs.
  new Sqlite(databaseFile).exec('ALTER TABLE sessions RENAME TO lost').close();
  for (let count = 0; count < 3; count++) expect(await ask()).toBe(500);
  kill();
  await expect.poll(ask).toBe('gone');
});

test.each([
  ['Ctrl-C', '\x03'],
  ['the end of its terminal', undefined],
])('%s stops a server in the foreground', async (_, key) => {
  const { terminal, ask } = await startByHand('npm start');
  if (key) terminal.stdin.write(key);
  else terminal.kill('SIGKILL');
  await expect.poll(ask).toBe('gone');
});
