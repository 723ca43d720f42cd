import type { WebSocket } from 'ws';
import { z } from 'zod';
import type { ClientFrame } from '../../../clients/protocol';
import type { Caller } from '../../circle/ChatTokens';
import { MemberSocket } from '../../circle/MemberSocket';
import { type Takes, taking } from '../../core/request';
import type { Service } from '../service';
import { followPresence } from '../users/store';
import type { Connection } from './Hub';
import { welcome } from './welcome';

export const MAX_FRAME_BYTES = 4096;

const FRAMES: Takes<ClientFrame> = taking(
  z.discriminatedUnion('type', [
    z.object({
      type: z.literal('hello'),
      key: z.string(),
      token: z.string(),
      since: z.object({ epoch: z.string(), seq: z.int().min(0) }).optional(),
    }),
    z.object({ type: z.literal('ping') }),
  ]),
);

/** One client's socket to the message service. */
export class ClientSocket extends MemberSocket<ClientFrame> {
  private connection?: Connection;

  constructor(
    private readonly service: Service,
    socket: WebSocket,
    admit: (userId: string) => void,
  ) {
    super(service.tokens, socket, admit, FRAMES);
  }

  protected async enter({ userId, phoneId }: Caller, { since }: Extract<ClientFrame, { type: 'hello' }>) {
    const { db, hub, push } = this.service;
    const connection: Connection = {
      userId,
      phoneId,
      live: false,
      send: (frame) => this.send(frame),
      refuse: (sentence) => this.refuse(sentence),
      answers: () => this.answers(),
    };
    this.connection = connection;
    hub.add(connection);
    // As a write, the welcome has its exact place among the events.
    await db.write(() => {
      followPresence(this.service, userId);
      push.unconfirmed.removeAll({ userId, phoneId });
      const frame = welcome(this.service, userId, since);
      db.afterCommit(() => hub.goLive(connection, frame));
    }, userId);
  }

  protected leave() {
    const { connection, service } = this;
    if (!connection) return;
    this.connection = undefined;
    service.hub.remove(connection);
    service.db
      .write(() => followPresence(service, connection.userId), connection.userId)
      .catch(console.error);
  }
}
