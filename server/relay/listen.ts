import { createSocket } from 'node:dgram';
import { lookup } from 'node:dns/promises';
import { once } from 'node:events';
import { type AddressInfo, createServer, isIPv6, type Socket } from 'node:net';
import { networkInterfaces } from 'node:os';
import type { Link, Switchboard } from './Switchboard';
import { packetSize } from './stun';

const MAX_PACKET = 2048;
const MAX_QUEUED = 128 * 1024;
const MAX_CONNECTIONS = 2000;
/** Of one address, those that have no allocation. Without this bound one stranger could take all places. */
export const MAX_WAITING_CONNECTIONS = 200;
/** Of all addresses, of which a stranger may have many. The oldest gives way: a member allocates within a moment. */
export const MAX_WAITING_OF_ALL = 500;
const IDLE_MS = 10_000;
/** A key frame for every peer at once is more than the usual buffer holds. */
const RECEIVE_BUFFER = 4 * 1024 * 1024;

async function serveDatagrams(board: Switchboard, port: number, address: string, reuseAddr: boolean) {
  const socket = createSocket({ type: isIPv6(address) ? 'udp6' : 'udp4', reuseAddr });
  socket.on('message', (packet, { address: ip, port }) => {
    // Sending to port 0 throws, and a forged packet can come from there.
    if (port === 0 || packet.length > MAX_PACKET) return;
    const send = (bytes: Buffer) => {
      if (socket.getSendQueueSize() < RECEIVE_BUFFER) socket.send(bytes, port, ip, () => {});
    };
    board.receive(packet, { name: `udp ${ip} ${port}`, ip, port, send });
  });
  await once(socket.bind(port, address), 'listening').catch((error) => {
    socket.close();
    throw error;
  });
  socket.on('error', console.error);
  try {
    socket.setRecvBufferSize(RECEIVE_BUFFER);
  } catch {
    // Some systems refuse more than their limit, where Linux gives what it can.
  }
}

/**
 * A socket for all addresses answers from whichever the system picks, and a phone drops an answer that comes from
 * another address than it asked. So each has a socket of its own, and the general one serves those that come later.
 */
function addressesWithin(address: string): string[] {
  if (address !== '0.0.0.0' && address !== '::') return [];
  const own = Object.values(networkInterfaces()).flatMap((entries) => entries ?? []);
  return own.map((entry) => entry.address).filter((each) => address === '::' || !isIPv6(each));
}

function readPackets(socket: Socket, onPacket: (packet: Buffer) => void) {
  let rest = Buffer.alloc(0);
  socket.on('data', (chunk) => {
    rest = Buffer.concat([rest, chunk]);
    while (rest.length >= 4) {
      const size = packetSize(rest);
      if (size > MAX_PACKET) socket.destroy();
      if (socket.destroyed || rest.length < size) return;
      onPacket(rest.subarray(0, size));
      rest = rest.subarray(size);
    }
  });
}

function serveStreams(board: Switchboard) {
  const sockets = new Map<Link, Socket>();

  const server = createServer({ noDelay: true }, (socket) => {
    const { remoteAddress: ip, remotePort: port } = socket.on('error', () => {});
    const waiting = [...sockets].filter(([link, { destroyed }]) => !destroyed && !board.serves(link));
    if (!ip || !port || waiting.filter(([link]) => link.ip === ip).length >= MAX_WAITING_CONNECTIONS) {
      socket.destroy();
      return;
    }
    waiting.at(-MAX_WAITING_OF_ALL)?.[1].destroy();
    // Late media are worthless: a slow reader loses them instead of getting a queue.
    const send = (bytes: Buffer) => socket.writableLength < MAX_QUEUED && socket.write(bytes);
    const link = { name: `tcp ${ip} ${port}`, ip, port, send };
    const idleCheck = setInterval(() => board.serves(link) || socket.destroy(), IDLE_MS);
    sockets.set(link, socket);
    socket.on('close', () => {
      clearInterval(idleCheck);
      sockets.delete(link);
      board.forget(link);
    });
    readPackets(socket, (packet) => board.receive(packet, link));
  });
  server.maxConnections = MAX_CONNECTIONS;
  return server;
}

/** Takes one port for both TCP and UDP, and gives it. For 0 it is a free one. */
export async function listen(board: Switchboard, port: number, host: string): Promise<number> {
  const { address } = await lookup(host);
  const streams = serveStreams(board);
  await once(streams.listen(port, address), 'listening');
  streams.on('error', console.error);
  const taken = (streams.address() as AddressInfo).port;
  const singles = addressesWithin(address);
  try {
    await serveDatagrams(board, taken, address, singles.length > 0);
  } catch (error) {
    streams.close();
    // Free for TCP need not be free for UDP.
    if (port === 0 && (error as NodeJS.ErrnoException).code === 'EADDRINUSE') return listen(board, 0, host);
    throw error;
  }
  await Promise.allSettled(singles.map((single) => serveDatagrams(board, taken, single, true)));
  return taken;
}
