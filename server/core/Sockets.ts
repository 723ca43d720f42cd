import type { IncomingMessage } from 'node:http';
import type { Duplex } from 'node:stream';
import type { FastifyInstance } from 'fastify';
import { type WebSocket, WebSocketServer } from 'ws';
import type { AddressOf } from './addresses';

/** `admit` is to be called once the socket has proved whose it is. Until then it has the bounds of a stranger. */
type Accept = (socket: WebSocket, admit: (userId: string) => void) => void;

const HELLO_TIMEOUT_MS = 10_000;
const MAX_HELLO_BYTES = 4096;
/** Browsers send a long frame in a few. */
const MAX_PIECES = 64;
export const MAX_STRANGERS_PER_ADDRESS = 64;
const MAX_STRANGERS = 256;
/** Far more than one person's phones and windows, with those that were lost and are not found dead yet. */
export const MAX_SOCKETS_PER_MEMBER = 64;

/** Every WebSocket of the server. An upgrade to anything but a served path is dropped without an answer. */
export class Sockets {
  private readonly paths = new Map<string, { server: WebSocketServer; accept: Accept }>();
  /** With their addresses, oldest first. */
  private readonly strangers = new Map<WebSocket, string>();
  /** Whose they are, oldest first. */
  private readonly members = new Map<WebSocket, string>();
  private isClosing = false;

  constructor(
    app: FastifyInstance,
    private readonly addressOf: AddressOf,
    private readonly isOpen: () => boolean,
  ) {
    app.server.on('upgrade', (request, line, head) => this.upgrade(request, line, head));
    app.addHook('preClose', async () => {
      this.isClosing = true;
      this.cutAll();
    });
  }

  get all(): WebSocket[] {
    return [...this.paths.values()].flatMap(({ server }) => [...server.clients]);
  }

  /** With `isPacked`, frames are compressed, each by itself: what one tells must not show in the length of the next. */
  serve(path: string, maxFrameBytes: number, accept: Accept, isPacked = false) {
    const perMessageDeflate = isPacked && {
      serverNoContextTakeover: true,
      clientNoContextTakeover: true,
      threshold: 1024,
    };
    const server = new WebSocketServer({
      noServer: true,
      maxPayload: maxFrameBytes,
      // A frame may come in pieces, and those without a byte would have no bound.
      maxFragments: MAX_PIECES,
      perMessageDeflate,
      // Each turn of the event loop takes one frame of a socket, or thousands of small ones would hold up the others.
      allowSynchronousEvents: false,
    });
    this.paths.set(path, { server, accept });
  }

  /** Without waiting for a goodbye that a sleeping phone never sends, or for what has arrived to be gone through. */
  cutAll() {
    for (const socket of this.all) {
      socket.terminate();
      socket.emit('close');
    }
  }

  private upgrade(request: IncomingMessage, line: Duplex, head: Buffer) {
    const served = request.method === 'GET' && this.paths.get(request.url?.split('?')[0] ?? '');
    if (!served || this.isClosing || !this.isOpen()) return void line.destroy();
    served.server.handleUpgrade(request, line, head, (socket) => {
      socket.on('error', () => socket.terminate());
      const stopWatching = this.watchStranger(socket, line, this.addressOf(request));
      served.accept(socket, (userId) => {
        stopWatching();
        this.takeIn(socket, userId);
      });
    });
  }

  private takeIn(socket: WebSocket, userId: string) {
    if (socket.readyState !== socket.OPEN) return;
    const own = [...this.members.keys()].filter((other) => this.members.get(other) === userId);
    // One that was cut off stays until all that had arrived from it is gone through.
    if (own.length >= 2 * MAX_SOCKETS_PER_MEMBER) return socket.terminate();
    own.at(-MAX_SOCKETS_PER_MEMBER)?.terminate();
    this.members.set(socket, userId);
    socket.on('close', () => this.members.delete(socket));
  }

  private watchStranger(socket: WebSocket, line: Duplex, address: string) {
    this.makeRoomFor(address);
    this.strangers.set(socket, address);
    const timer = setTimeout(() => this.turnAway(socket), HELLO_TIMEOUT_MS);
    let bytes = 0;
    const count = (chunk: Buffer) => {
      bytes += chunk.length;
      if (bytes <= MAX_HELLO_BYTES) return;
      this.turnAway(socket);
      // The parser stops at what it cannot read, and would go through the rest one frame in a turn.
      chunk.fill(0xff);
    };
    const stopWatching = () => {
      clearTimeout(timer);
      line.off('data', count);
      this.strangers.delete(socket);
    };
    line.prependListener('data', count);
    socket.on('close', stopWatching);
    return stopWatching;
  }

  /** The oldest gives way: a member's hello takes a moment, so those who linger cannot keep anybody out. */
  private makeRoomFor(address: string) {
    const all = [...this.strangers.keys()];
    const own = all.filter((socket) => this.strangers.get(socket) === address);
    const oldest = own.at(-MAX_STRANGERS_PER_ADDRESS) ?? all.at(-MAX_STRANGERS);
    if (oldest) this.turnAway(oldest);
  }

  private turnAway(socket: WebSocket) {
    this.strangers.delete(socket);
    // What has arrived already is still parsed, and may be thousands of frames.
    socket.removeAllListeners('message');
    socket.terminate();
  }
}
