import { once } from 'node:events';
import { createRequire } from 'node:module';
import { isIPv6 } from 'node:net';
import path from 'node:path';
import { Worker } from 'node:worker_threads';
import { randomText } from '../core/secrets';
import type { IceServer, Relay } from './Relay';
import type { Pass } from './Switchboard';
import type { Order, ThreadSettings } from './thread';

export interface OwnRelayOptions {
  port: number;
  host: string;
}

/** Reserved for documentation, so nobody has it. */
const NOBODY = '198.51.100.1';

const isLoopback = (host: string) => /^(localhost|127\.[\d.]+|::1)$/.test(host);

/** Hands out passes for the relay's thread. A pass holds until it is taken back, or the server stops. */
export class OwnRelay implements Relay {
  private readonly passes = new Map<string, Map<string, Pass>>();

  static async start({ port, host }: OwnRelayOptions): Promise<OwnRelay> {
    // A phone also tries the made-up address directly. What stays on this machine should not send beyond it.
    const workerData: ThreadSettings = { port, host, madeUpIp: isLoopback(host) ? '127.0.0.1' : NOBODY };
    const execArgv = ['--require', createRequire(__filename).resolve('tsx/cjs')];
    const thread = new Worker(path.join(__dirname, 'thread.ts'), { workerData, execArgv });
    const [taken] = await once(thread, 'message');
    thread.on('error', (error) => console.error('The relay for calls has stopped.', error));
    return new OwnRelay(thread, taken, host);
  }

  private constructor(
    private readonly thread: Worker,
    readonly port: number,
    private readonly host: string,
  ) {}

  get advice(): string {
    const advice = `Calls between networks need port ${this.port} open, for UDP and TCP. A proxy does not carry it.`;
    return isLoopback(this.host)
      ? `${advice} It listens on this machine only: behind a proxy, set VINTO_RELAY_HOST=0.0.0.0.`
      : advice;
  }

  iceServersFor({ cid, userId, host }: { cid: string; userId: string; host: string }): IceServer[] {
    const { username, credential } = this.passFor(cid, userId);
    const address = `${isIPv6(host) ? `[${host}]` : host}:${this.port}`;
    return [{ urls: ['udp', 'tcp'].map((by) => `turn:${address}?transport=${by}`), username, credential }];
  }

  dismiss(cid: string, userId?: string): void {
    const passes = this.passes.get(cid);
    for (const [holder, { username }] of passes ?? []) {
      if (userId !== undefined && holder !== userId) continue;
      this.order({ revoke: username });
      passes?.delete(holder);
    }
    if (passes?.size === 0) this.passes.delete(cid);
  }

  async close(): Promise<void> {
    await this.thread.terminate();
  }

  private passFor(cid: string, userId: string): Pass {
    const passes = this.passes.get(cid) ?? new Map<string, Pass>();
    const held = passes.get(userId);
    if (held) return held;
    // The user name crosses the network in the clear, so it names neither the person nor the call.
    const pass = { cid, username: randomText(12), credential: randomText(18) };
    this.passes.set(cid, passes.set(userId, pass));
    this.order({ admit: pass });
    return pass;
  }

  private order(order: Order): void {
    this.thread.postMessage(order);
  }
}
