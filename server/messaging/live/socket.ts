import type { WebSocket } from 'ws';
import { z } from 'zod';
import type { ClientFrame } from '../../../clients/protocol';
import { TokenExpired } from '../../circle/ChatTokens';
import { Refused } from '../../core/errors';
import type { Service } from '../service';
import { followPresence } from '../users/store';
import { type Connection, encode } from './Hub';
import { welcome } from './welcome';

export const MAX_FRAME_BYTES = 4096;
const MAX_UNSENT_BYTES = 4 * 1024 * 1024;
const HEARTBEAT_MS = 30_000;

const FRAME: z.ZodType<ClientFrame> = z.discriminatedUnion('type', [
  z.object({
    type: z.literal('hello'),
    key: z.string(),
    token: z.string(),
    since: z.object({ epoch: z.string(), seq: z.int().min(0) }).optional(),
  }),
  z.object({ type: z.literal('ping') }),
]);
const PONG = encode({ type: 'pong' });

function readFrame(text: string) {
  try {
    return FRAME.parse(JSON.parse(text));
  } catch {
    return undefined;
  }
}

/** One client's socket, from its "hello" to its end. */
export class ClientSocket {
  private connection?: Connection;
  private greeted = false;
  private answering = true;
  private heartbeat?: ReturnType<typeof setInterval>;

  constructor(
    private readonly service: Service,
    private readonly socket: WebSocket,
    private readonly admit: () => void,
  ) {
    socket.on('message', (data) => this.receive(readFrame(String(data))));
    socket.on('pong', () => {
      this.answering = true;
    });
    socket.on('close', () => this.leave());
  }

  private receive(frame?: ClientFrame) {
    if (frame?.type === 'ping') return this.send(PONG);
    if (!frame || this.greeted) return this.refuse('The request could not be read.');
    this.greeted = true;
    this.enter(frame).catch((error) => {
      if (error instanceof Refused) return this.refuse(error.message, error instanceof TokenExpired);
      console.error(error);
      this.socket.terminate();
    });
  }

  private async enter({ key, token, since }: Extract<ClientFrame, { type: 'hello' }>) {
    const { db, hub, tokens } = this.service;
    if (key !== tokens.serviceKey)
      throw new Refused(403, 'This app belongs to another circle. Sign in again.');
    const { userId, sessionId } = await tokens.verify(token);
    if (this.socket.readyState !== this.socket.OPEN) return;
    const connection: Connection = {
      userId,
      sessionId,
      live: false,
      send: (frame) => this.send(frame),
      refuse: (sentence) => this.refuse(sentence),
    };
    this.connection = connection;
    hub.add(connection);
    this.admit();
    this.heartbeat = setInterval(() => this.beat(), HEARTBEAT_MS);
    // As a write, the welcome has its exact place among the events.
    await db.write(() => {
      followPresence(this.service, userId);
      const frame = welcome(this.service, userId, since);
      db.afterCommit(() => hub.goLive(connection, frame));
    });
  }

  private beat() {
    if (!this.answering) return this.socket.terminate();
    this.answering = false;
    this.socket.ping();
  }

  /** A client that does not keep up is cut off: it catches up from the database when it comes back. */
  private send(frame: Buffer) {
    if (this.socket.bufferedAmount > MAX_UNSENT_BYTES) this.socket.terminate();
    else this.socket.send(frame, { binary: false });
  }

  private refuse(error: string, expired?: boolean) {
    this.send(encode({ type: 'refused', error, expired: expired || undefined }));
    this.socket.close();
    this.leave();
  }

  private leave() {
    clearInterval(this.heartbeat);
    const { connection, service } = this;
    if (!connection) return;
    this.connection = undefined;
    service.hub.remove(connection);
    service.db.write(() => followPresence(service, connection.userId)).catch(console.error);
  }
}
