import type { FastifyInstance } from 'fastify';
import { msToNs, nowNs, type TimestampNS } from '../../clients/protocol';

export interface Clock {
  now(): TimestampNS;
  /** Counts from any moment, and is not moved by setting the clock. */
  uptime(): TimestampNS;
  /** Repeats `task` until the result is called. */
  every(ms: number, task: () => Promise<void>): () => void;
}

export const systemClock: Clock = {
  now: nowNs,
  uptime: () => msToNs(performance.now()),
  every(ms, task) {
    const timer = setInterval(() => task().catch(console.error), ms);
    return () => clearInterval(timer);
  },
};

/** Closing waits for a run that is under way. */
export function repeatWhileOpen(app: FastifyInstance, clock: Clock, ms: number, task: () => Promise<void>) {
  let running: Promise<void> | undefined;
  const stop = clock.every(ms, () => {
    running = task();
    return running;
  });
  app.addHook('onClose', async () => {
    stop();
    await Promise.allSettled([running]);
  });
}

export const SECOND = msToNs(1000);
export const HOUR = 3600 * SECOND;
export const DAY = 24 * HOUR;
