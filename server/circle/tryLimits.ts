import type { FastifyInstance, FastifyReply, FastifyRequest } from 'fastify';
import { Refused } from '../core/errors';

/** How many tries each way into the circle takes in ten minutes. */
export interface TryLimits {
  perAddress: number;
  overall: number;
}

export const DEFAULT_TRY_LIMITS: TryLimits = { perAddress: 30, overall: 120 };

const timeWindow = 10 * 60_000;

/** A hook with counters of its own. */
export function limitTries(app: FastifyInstance, { perAddress, overall }: TryLimits) {
  // In this order, so that one address cannot use up everybody's tries.
  const limits = [
    app.createRateLimit({ max: perAddress, timeWindow }),
    app.createRateLimit({ max: overall, timeWindow, keyGenerator: () => 'everybody' }),
  ];
  return async (request: FastifyRequest, reply: FastifyReply) => {
    for (const limit of limits) {
      const tries = await limit(request);
      if (tries.isAllowed || !tries.isExceeded) continue;
      reply.header('retry-after', tries.ttlInSeconds);
      throw new Refused(429, 'Too many tries. Wait ten minutes and try again.');
    }
  };
}
