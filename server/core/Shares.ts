import type { FastifyReply } from 'fastify';
import { Refused } from './errors';

/** In letters. */
const MAX_UNSENT = 16 * 1024 * 1024;
const LEAST_COUNTED = 16 * 1024;

interface Answer {
  length: number;
  reply: FastifyReply;
}

/** Of several answers on one connection, those that wait for their turn never hear of its end. */
const isUnsent = ({ reply }: Answer) => !reply.raw.writableFinished && !reply.request.raw.socket.destroyed;

/** Keeps each member to a share of the server's one thread and of its memory, however much they ask for. */
export class Shares {
  private readonly waiting = new Map<string, (() => void)[]>();
  /** The long ones of late, by member. What a phone does not fetch stays in memory. */
  private readonly answers = new Map<string, Answer[]>();

  /** Settles when this member may go on: once in each turn of the event loop, between which the others get theirs. */
  async takeTurn(userId: string) {
    const line = this.waiting.get(userId);
    if (line) {
      await new Promise<void>((resolve) => line.push(resolve));
    } else {
      this.waiting.set(userId, []);
      setImmediate(() => this.callNext(userId));
    }
    const unsent = this.unsentOf(userId).reduce((sum, { length }) => sum + length, 0);
    if (unsent > MAX_UNSENT) throw new Refused(429, 'Too much was asked for at once. Try again in a moment.');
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

  private callNext(userId: string) {
    const next = this.waiting.get(userId)?.shift();
    if (!next) return void this.waiting.delete(userId);
    next();
    setImmediate(() => this.callNext(userId));
  }
}
