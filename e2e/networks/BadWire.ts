import { type ChildProcess, spawn, spawnSync } from 'node:child_process';
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { setTimeout as sleep } from 'node:timers/promises';

/** What is wrong with a phone's line. Without an entry nothing is. */
export interface Faults {
  /** Each way. */
  delayMs?: number;
  jitterMs?: number;
  lossPercent?: number;
  /** What is more waits for up to a second, and is then lost. */
  uploadKbps?: number;
}

/** Debian's packages vde-switch and vde-wirefilter. */
export const HAS_WIREFILTER = ['vde_switch', 'wirefilter'].every(
  (tool) => !spawnSync(tool, ['--help']).error,
);

const hasDevice = (name: string) =>
  new RegExp(`^ *${name}:`, 'm').test(readFileSync('/proc/net/dev', 'utf8'));

/** A cable with something wrong on the way, between two network devices that it makes. */
export class BadWire {
  private readonly folder = mkdtempSync(path.join(tmpdir(), 'vinto-wire-'));
  private readonly processes: ChildProcess[] = [];

  /** Both programs end with their input, and so with this process. */
  async plugIn(near: string, far: string) {
    const hub = path.join(this.folder, 'hub');
    const start = async (device: string, tool: string, ...args: string[]) => {
      this.processes.push(spawn(tool, args, { stdio: ['pipe', 'ignore', 'ignore'] }));
      while (!hasDevice(device)) await sleep(20);
    };
    await start(near, 'vde_switch', '--hub', '--tap', near, '--sock', hub);
    await start(far, 'wirefilter', '-v', `${hub}:tap://${far}`);
  }

  /** Takes the place of all earlier ones. */
  spoil({ delayMs = 0, jitterMs = 0, lossPercent = 0, uploadKbps = 0 }: Faults) {
    const bytes = (uploadKbps * 1000) / 8;
    const commands = [
      `delay ${delayMs}+${jitterMs}`,
      `loss ${lossPercent}`,
      `chanbufsize RL${bytes}`,
      `bandwidth RL${bytes}`,
    ];
    // It takes one command at a time, or a file of them.
    const file = path.join(this.folder, 'faults');
    writeFileSync(file, `${commands.join('\n')}\n`);
    this.processes.at(-1)?.stdin?.write(`load ${file}\n`);
  }

  unplug() {
    for (const { stdin } of this.processes) stdin?.end();
    rmSync(this.folder, { recursive: true, force: true });
  }
}
