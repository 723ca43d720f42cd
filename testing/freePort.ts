import { once } from 'node:events';
import { type AddressInfo, createServer } from 'node:net';

/** For a program that cannot be told to pick a port by itself. */
export async function freePort(ip = '127.0.0.1') {
  const probe = createServer();
  await once(probe.listen(0, ip), 'listening');
  const { port } = probe.address() as AddressInfo;
  await once(probe.close(), 'close');
  return port;
}
