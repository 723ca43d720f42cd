import { finished } from 'node:stream';
import type { FastifyInstance, FastifyReply, FastifyRequest } from 'fastify';
import { tooMuch } from './errors';
import { MAX_BODY_BYTES } from './http';
import { Turns } from './Turns';

/** To read and parse it. */
const LARGEST_BODY_MS = 1;
/** In letters or bytes. */
const MAX_UNSENT = 16 * 1024 * 1024;
const LEAST_COUNTED = 16 * 1024;
/** Whoever hangs up leaves their requests behind. A phone has a handful under way. */
const MAX_WAITING = 200;

/** Keeps each member to a share of the server's one thread and of its memory, however much they ask for. */
export class Shares {
  private readonly requests = new Turns(5);
  /** Each may take long. */
  private readonly strides = new Turns(0);
  /** What a phone does not fetch stays in memory. By member, or by address where nobody says who they are. */
  private readonly unsent = new Map<string, number>();

  /** Each begins in a turn of its sender. Since a connection has one at a time, whoever has to wait sends no more. */
  beginRequests(app: FastifyInstance, senderOf: (request: FastifyRequest) => string) {
    app.addHook('onRequest', (request, _reply, done) => {
      const { headers, raw } = request;
      const bytes = headers['transfer-encoding'] ? MAX_BODY_BYTES : Number(headers['content-length'] ?? 0);
      const readingMs = Math.min(bytes / MAX_BODY_BYTES, 1) * LARGEST_BODY_MS;
      // Whoever has hung up meanwhile asks again.
      const begin = () => raw.socket.destroyed || done();
      this.requests.begin(senderOf(request), begin, readingMs);
    });
  }

  /** Settles when this member may go on. */
  async takeTurn(userId: string) {
    if (this.strides.waitingOf(userId) >= MAX_WAITING) throw tooMuch();
    await new Promise<void>((resolve) => this.strides.begin(userId, resolve));
    this.requireRead(userId);
  }

  /** Refuses whoever has left too many of their answers unread. */
  requireRead(owner: string) {
    if ((this.unsent.get(owner) ?? 0) > MAX_UNSENT) throw tooMuch();
  }

  /** Gives the answer as text. */
  answer(reply: FastifyReply, userId: string, answer: unknown): string {
    const text = JSON.stringify(answer);
    this.hold(reply, userId, text);
    reply.type('application/json; charset=utf-8');
    return text;
  }

  /** Counts an answer as its owner's until it is sent, or their connection has ended. */
  hold(reply: FastifyReply, owner: string, { length }: string | Buffer) {
    if (length < LEAST_COUNTED) return;
    this.count(owner, length);
    finished(reply.raw, () => this.count(owner, -length));
  }

  private count(owner: string, length: number) {
    const unsent = (this.unsent.get(owner) ?? 0) + length;
    if (unsent > 0) this.unsent.set(owner, unsent);
    else this.unsent.delete(owner);
  }
}
