import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { ROOT } from './run.mjs';

test('what runs for a command that outlasts its terminal does so, too', async () => {
  const script = `process.on('SIGHUP', () => {});
    import('./scripts/run.mjs').then(({ run }) => run('kill -s HUP -- -$PPID && sleep 0.1'));`;
  // A shell hangs up on the whole group of what it started.
  const command = spawn(process.execPath, ['-e', script], { cwd: ROOT, detached: true });
  expect(await once(command, 'exit')).toEqual([0, null]);
});
