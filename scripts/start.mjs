import { spawnSync } from 'node:child_process';
import { buildWeb } from './buildWeb.mjs';
import { buildDatabase, installPackages } from './install.mjs';
import { fail } from './run.mjs';

// Nothing ends because its log cannot be written: the disk may be full, or the terminal closed.
for (const log of [process.stdout, process.stderr]) log.on('error', () => {});

// A closing terminal ends what runs in its foreground. Many shells then hang up on the background, too, where a server is
// to go on, and Node undoes what `nohup` does against that.
const { stdout: state } = spawnSync('ps', ['-o', 'stat=', '-p', `${process.pid}`], { encoding: 'utf8' });
if (state?.includes('+') === false) process.on('SIGHUP', () => {});

await installPackages().catch(fail);
await Promise.all([buildDatabase(), buildWeb()]).catch(fail);

// The server runs in this very process, so that a signal reaches it without a go-between.
await import('tsx');
await import('../server/main.ts');
