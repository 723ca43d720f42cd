import { createSocket } from 'node:dgram';
import { once } from 'node:events';
import { createServer } from 'node:net';

// Below the ports that systems give out by themselves. Each stands for two: the even one is handed out, and the odd
// one below it, held open for UDP, tells every other test that it is taken.
const FIRST = 20_000;
const COUNT = 6_000;

export interface ReservedPort {
  port: number;
  release(): void;
}

const isTaken = (error: unknown) => (error as NodeJS.ErrnoException).code === 'EADDRINUSE';

async function isFree(port: number, ip: string) {
  const probe = createServer();
  try {
    await once(probe.listen(port, ip), 'listening');
  } catch (error) {
    if (isTaken(error)) return false;
    throw error;
  }
  await once(probe.close(), 'close');
  return true;
}

async function tryPort(port: number, ip: string): Promise<ReservedPort | undefined> {
  const guard = createSocket('udp4').unref();
  const release = () => void guard.close();
  try {
    // The same for every address: a server may listen on all of them.
    await once(guard.bind({ port: port - 1, address: '127.0.0.1', exclusive: true }), 'listening');
  } catch (error) {
    release();
    if (isTaken(error)) return;
    throw error;
  }
  if (await isFree(port, ip)) return { port, release };
  release();
}

/** A port that no other test on this machine is given before its release, or the end of its process. */
export async function reservePort(ip = '127.0.0.1'): Promise<ReservedPort> {
  const start = Math.floor(Math.random() * COUNT);
  for (let turn = 0; turn < COUNT; turn += 1) {
    const reserved = await tryPort(FIRST + 2 * ((start + turn) % COUNT), ip);
    if (reserved) return reserved;
  }
  throw new Error('All ports for tests are taken.');
}
