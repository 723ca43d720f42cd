import type { ChildProcess } from 'node:child_process';
import { once } from 'node:events';

/** Ends a program that leads a group of its own, with all that it has started. */
export async function killGroup(program: ChildProcess) {
  if (program.exitCode !== null || program.signalCode !== null) return;
  const ended = once(program, 'exit');
  process.kill(-program.pid!, 'SIGKILL');
  await ended;
}
