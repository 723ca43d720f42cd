import { randomInt } from 'node:crypto';
import { once } from 'node:events';
import { createServer } from 'node:net';

/** By themselves systems give out only higher ports, so this one stays free until its server starts, or starts again. */
export async function freePort(ip = '127.0.0.1'): Promise<number> {
  const port = randomInt(20_000, 32_768);
  const probe = createServer();
  try {
    await once(probe.listen(port, ip), 'listening');
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code === 'EADDRINUSE') return freePort(ip);
    throw error;
  }
  await once(probe.close(), 'close');
  return port;
}
