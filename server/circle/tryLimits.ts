import type { TimestampNS } from '../../clients/protocol';
import { type Clock, SECOND } from '../core/clock';
import { Refused } from '../core/errors';

/** What one address may do. Nothing is counted over all, or strangers could shut out the family. */
export interface TryLimits {
  /** Failed ones in ten minutes, at each way into the circle. */
  tries: number;
  /** People on the waiting list. */
  waiting: number;
}

export const DEFAULT_TRY_LIMITS: TryLimits = { tries: 30, waiting: 10 };

const WINDOW = 600 * SECOND;
const MAX_ADDRESSES = 10_000;

/** Checking and counting are synchronous, so that tries which arrive together cannot slip between the two. */
export class TryCounter {
  private readonly tries = new Map<string, { count: number; since: TimestampNS }>();

  constructor(
    private readonly clock: Clock,
    private readonly limit: number,
  ) {}

  check(address: string) {
    if (this.triesOf(address).count >= this.limit)
      throw new Refused(429, 'Too many tries. Wait ten minutes and try again.');
  }

  count(address: string) {
    const { count, since } = this.triesOf(address);
    if (this.tries.size >= MAX_ADDRESSES) this.tries.clear();
    this.tries.set(address, { count: count + 1, since });
  }

  private triesOf(address: string) {
    const now = this.clock.uptime();
    const known = this.tries.get(address);
    return known && now - known.since < WINDOW ? known : { count: 0, since: now };
  }
}
