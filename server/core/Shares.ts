import type { FastifyInstance, FastifyReply, FastifyRequest } from 'fastify';
import { tooMuch } from './errors';
import { MAX_BODY_BYTES } from './http';
import { Turns } from './Turns';

/** To read and parse it. */
const LARGEST_BODY_MS = 1;
/** In letters. */
const MAX_UNSENT = 16 * 1024 * 1024;
const LEAST_COUNTED = 16 * 1024;
/** Whoever hangs up leaves their requests behind. A phone has a handful under way. */
const MAX_WAITING = 200;

interface Answer {
  length: number;
  reply: FastifyReply;
}

const isUnsent = ({ reply: { raw } }: Answer) => !raw.writableFinished && !raw.destroyed;

/** Keeps each member to a share of the server's one thread and of its memory, however much they ask for. */
export class Shares {
  private readonly requests = new Turns(5);
  /** Each may take long. */
  private readonly strides = new Turns(0);
  /** The long ones of late, by member. What a phone does not fetch stays in memory. */
  private readonly answers = new Map<string, Answer[]>();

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
    const unsent = this.unsentOf(userId).reduce((sum, { length }) => sum + length, 0);
    if (unsent > MAX_UNSENT) throw tooMuch();
  }

  /** Gives the answer as text. */
  answer(reply: FastifyReply, userId: string, answer: unknown): string {
    const text = JSON.stringify(answer);
    const { length } = text;
    if (length >= LEAST_COUNTED) this.answers.set(userId, [...this.unsentOf(userId), { length, reply }]);
    reply.type('application/json; charset=utf-8');
    return text;
  }

  private unsentOf(userId: string): Answer[] {
    return this.answers.get(userId)?.filter(isUnsent) ?? [];
  }
}
