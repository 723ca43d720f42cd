import { once } from 'node:events';
import { WebSocket } from 'ws';
import {
  type ClientFrame,
  type Cursor,
  type ServerFrame,
  SOCKET_PATH,
  type Welcome,
} from '../../clients/protocol';
import type { TestPerson, TestServer } from './TestServer';

/** A bare socket to the message service that keeps every frame. */
export class TestSocket {
  readonly frames: ServerFrame[] = [];
  readonly socket: WebSocket;
  readonly closed: Promise<unknown>;

  constructor(server: TestServer) {
    this.socket = new WebSocket(server.url.replace('http', 'ws') + SOCKET_PATH);
    this.socket.on('message', (data) => this.frames.push(JSON.parse(String(data))));
    this.socket.on('error', () => {});
    this.closed = new Promise((resolve) => this.socket.on('close', resolve));
  }

  get welcome() {
    return this.frames[0] as Welcome;
  }

  get events() {
    return this.frames.flatMap((frame) => (frame.type === 'events' ? frame.events : []));
  }

  get cursor(): Cursor {
    return { ...this.welcome.cursor, seq: this.events.at(-1)?.seq ?? this.welcome.cursor.seq };
  }

  /** Sends a frame and waits for the next one. */
  async ask(frame: ClientFrame | string) {
    if (this.socket.readyState === WebSocket.CONNECTING) await once(this.socket, 'open');
    this.socket.send(typeof frame === 'string' ? frame : JSON.stringify(frame));
    await once(this.socket, 'message');
  }

  /** Everything that the server sent before has arrived afterwards. */
  async drain() {
    this.socket.ping();
    await once(this.socket, 'pong');
    return this;
  }

  async close() {
    this.socket.close();
    await this.closed;
  }
}

/** Settles with the first frame, be it the welcome or a refusal. */
export async function connect(server: TestServer, person: TestPerson, since?: Cursor) {
  const key = await server.serviceKey();
  const client = new TestSocket(server);
  await client.ask({ type: 'hello', key, token: person.chatToken, since });
  return client;
}
