import type { FastifyReply } from 'fastify';
import { Refused } from './errors';

const MAX_UNSENT_LENGTH = 16 * 1024 * 1024;

/** Keeps each member to a share of the server's one thread and of its memory, however much they ask for. */
export class Shares {
  private readonly waiting = new Map<string, (() => void)[]>();
  private readonly unsent = new Map<string, number>();

  /** Settles when this member may go on: once in each turn of the event loop, between which the others get theirs. */
  async takeTurn(userId: string) {
    const line = this.waiting.get(userId);
    if (line) {
      await new Promise<void>((resolve) => line.push(resolve));
    } else {
      this.waiting.set(userId, []);
      setImmediate(() => this.callNext(userId));
    }
    if ((this.unsent.get(userId) ?? 0) > MAX_UNSENT_LENGTH)
      throw new Refused(429, 'Too much was asked for at once. Try again in a moment.');
  }

  /** Gives the answer as text. What a phone does not fetch stays in memory. */
  answer(reply: FastifyReply, userId: string, answer: unknown): string {
    const text = JSON.stringify(answer);
    this.countUnsent(userId, text.length);
    reply.raw.once('close', () => this.countUnsent(userId, -text.length));
    reply.type('application/json; charset=utf-8');
    return text;
  }

  private callNext(userId: string) {
    const next = this.waiting.get(userId)?.shift();
    if (!next) return void this.waiting.delete(userId);
    next();
    setImmediate(() => this.callNext(userId));
  }

  private countUnsent(userId: string, length: number) {
    const sum = (this.unsent.get(userId) ?? 0) + length;
    if (sum > 0) this.unsent.set(userId, sum);
    else this.unsent.delete(userId);
  }
}
