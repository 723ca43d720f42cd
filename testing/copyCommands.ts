import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { cpSync, existsSync, mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { ROOT } from '../scripts/run.mjs';

/** Files of `scripts/` in a folder of their own until the test ends. There a test may damage what they make. */
export function copyCommands(...files: string[]) {
  const folder = mkdtempSync(path.join(tmpdir(), 'vinto-'));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const at = (file: string) => path.join(folder, file);
  for (const file of ['run.mjs', ...files]) cpSync(path.join(ROOT, 'scripts', file), at(`scripts/${file}`));

  function write(texts: Record<string, string>) {
    for (const [file, text] of Object.entries(texts)) {
      mkdirSync(path.dirname(at(file)), { recursive: true });
      writeFileSync(at(file), text, { mode: 0o755 });
    }
  }

  /**
   * Calls what the first of the files exports, and gives what it printed if that fails. Programs in `bin` come first. The
   * signal is a Ctrl-C, which many shells let arrive twice.
   */
  async function call(name: string, signal?: AbortSignal) {
    const script = `import('./scripts/${files[0]}').then((commands) => commands.${name}())`;
    const PATH = `${at('bin')}${path.delimiter}${process.env.PATH}`;
    const command = spawn(process.execPath, ['-e', script], { cwd: folder, env: { ...process.env, PATH } });
    signal?.addEventListener('abort', () => {
      command.kill('SIGINT');
      setTimeout(() => command.kill('SIGINT'), 200);
    });
    let output = '';
    for (const stream of [command.stdout, command.stderr]) stream.on('data', (text) => (output += text));
    const [code] = await once(command, 'close');
    return code === 0 ? undefined : output;
  }

  /** The same, but the power goes before anything of that file is on the disk. */
  async function callAndCutPower(name: string, file: string) {
    write({ 'bin/sync': '#!/bin/sh\nkill -KILL $PPID' });
    await call(name);
    rmSync(at('bin/sync'));
    write({ [file]: '' });
  }

  return {
    call,
    callAndCutPower,
    exists: (file: string) => existsSync(at(file)),
    read: (file: string) => readFileSync(at(file), 'utf8'),
    write,
  };
}
