// The commands in this folder run before anything is installed, so they use nothing but Node itself.
import { spawn } from 'node:child_process';
import { createHash } from 'node:crypto';
import { existsSync, readFileSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { fileURLToPath } from 'node:url';

export const ROOT = fileURLToPath(new URL('..', import.meta.url));

const QUIET_TOOLS = { EXPO_NO_TELEMETRY: '1', EXPO_OFFLINE: '1', npm_config_update_notifier: 'false' };

/**
 * Runs a command line in the repository, or a program and its arguments without a shell. Unless `live`, its output
 * is only given back, and shown in the error of a failure.
 */
export function run(command, { live = false, env } = {}) {
  const bin = path.join(ROOT, 'node_modules', '.bin');
  const [program, ...args] = [command].flat();
  const child = spawn(program, args, {
    cwd: ROOT,
    shell: typeof command === 'string',
    // Whoever outlasts a closing terminal has use for what it runs only if that does, too.
    detached: process.listenerCount('SIGHUP') > 0,
    stdio: live ? 'inherit' : ['ignore', 'pipe', 'pipe'],
    env: { ...process.env, ...QUIET_TOOLS, PATH: `${bin}${path.delimiter}${process.env.PATH}`, ...env },
  });
  let output = '';
  for (const stream of [child.stdout, child.stderr]) {
    stream?.on('data', (chunk) => {
      output += chunk;
    });
  }
  return new Promise((resolve, reject) => {
    child.on('error', reject);
    child.on('close', (code) =>
      code === 0 ? resolve(output) : reject(new Error(`${output}"${program}" failed.`)),
    );
  });
}

/** One value for the names and contents of some files, and whatever else is given. */
export function fingerprint(files, ...extras) {
  const hash = createHash('sha256').update(JSON.stringify(extras));
  for (const file of files) hash.update(file).update(readFileSync(path.join(ROOT, file)));
  return hash.digest('hex');
}

export const hasStamp = (file, value) => existsSync(file) && readFileSync(file, 'utf8') === value;

/** Waits until all that was written is on the folder's disk, where the system can say so. Others may be asleep. */
export const flushDisk = (folder) => run(['sync', '-f', folder]).catch(() => {});

/** Says that some work is done. A power cut could otherwise leave the stamp, and of the work only empty files. */
export async function putStamp(file, value) {
  await flushDisk(path.dirname(file));
  writeFileSync(file, value, { flush: true });
}

/** A failed step ends the command with its sentence, not with a stack. */
export function fail(error) {
  console.error(error.message);
  process.exit(1);
}
