import type { ServerFrame, ServiceEvent } from '../../../clients/protocol';
import type { Caller } from '../../circle/ChatTokens';
import { ANSWER_LENGTH } from '../paging';

export interface Connection extends Caller {
  /** False until its welcome is out, which tells of everything before. */
  live: boolean;
  send(frame: Buffer): void;
  refuse(sentence: string): void;
  answers(): Promise<boolean>;
}

const encode = (frame: ServerFrame) => Buffer.from(JSON.stringify(frame));

const sameItems = (a: string[], b: string[]) =>
  a.length === b.length && a.every((item, at) => item === b[at]);

/** The open connections. An event is serialised once, and the events of one commit share a frame, unless it grows long. */
export class Hub {
  private readonly connections = new Map<string, Set<Connection>>();
  private readonly waiting = new Map<string, string[]>();
  private waitingLength = 0;

  add(connection: Connection) {
    const own = this.connections.get(connection.userId) ?? new Set();
    this.connections.set(connection.userId, own.add(connection));
  }

  remove(connection: Connection) {
    const own = this.connections.get(connection.userId);
    own?.delete(connection);
    if (own?.size === 0) this.connections.delete(connection.userId);
  }

  isConnected(userId: string) {
    return this.connections.has(userId);
  }

  /** The app closes its socket when it goes out of sight. One whose phone lost the network only looks open. */
  async isShowing({ userId, phoneId }: Caller): Promise<boolean> {
    const own = [...(this.connections.get(userId) ?? [])].filter((each) => each.phoneId === phoneId);
    return (await Promise.all(own.map((connection) => connection.answers()))).includes(true);
  }

  /** Sends the first frame. What waits goes to the others before, since that frame already covers it. */
  goLive(connection: Connection, welcome: ServerFrame) {
    this.flush();
    connection.send(encode(welcome));
    connection.live = true;
  }

  refusePhone(phoneId: string, sentence: string) {
    for (const own of this.connections.values()) {
      for (const connection of own) if (connection.phoneId === phoneId) connection.refuse(sentence);
    }
  }

  deliver(userIds: string[], event: ServiceEvent) {
    let text: string | undefined;
    for (const userId of userIds) {
      if (!this.connections.has(userId)) continue;
      text ??= JSON.stringify(event);
      if (this.waiting.size === 0) queueMicrotask(() => this.flush());
      const texts = this.waiting.get(userId);
      if (texts) texts.push(text);
      else this.waiting.set(userId, [text]);
    }
    // One text cannot hold any amount.
    this.waitingLength += text?.length ?? 0;
    if (this.waitingLength > ANSWER_LENGTH) this.flush();
  }

  /** For what is passed on and never stored. */
  signal(userIds: string[], frame: ServerFrame) {
    const bytes = encode(frame);
    for (const userId of userIds) this.send(userId, bytes);
  }

  private flush() {
    let last: { texts: string[]; frame: Buffer } | undefined;
    for (const [userId, texts] of this.waiting) {
      if (!last || !sameItems(last.texts, texts)) {
        last = { texts, frame: Buffer.from(`{"type":"events","events":[${texts.join(',')}]}`) };
      }
      this.send(userId, last.frame);
    }
    this.waiting.clear();
    this.waitingLength = 0;
  }

  private send(userId: string, frame: Buffer) {
    for (const connection of this.connections.get(userId) ?? []) if (connection.live) connection.send(frame);
  }
}
