/*
 * Runs one attempt per key at a time in the background. An errand moves from `waiting` to
 * `underWay` and returns after a passing failure. No timer is set here, so retries depend on
 * somebody calling startAllDue.
 */
import type { TimestampNS } from '../../clients/protocol';
import { type Clock, SECOND } from '../core/clock';
import { Declined } from './carrier';

const FIRST_PAUSE = 2 * SECOND;
const LONGEST_PAUSE = 120 * SECOND;
/**
 * With instant failures and prompt starts, attempts fall at 0, 2, 6, 14, 30, 62 and 126 seconds,
 * then every 120 until 846. The next, at 966, is past 900, so the errand is dropped.
 */
const TRIED_FOR = 900 * SECOND;

interface Errand {
  attempt(): Promise<void>;
  givenUpAt: TimestampNS;
  dueAt: TimestampNS;
  pause: TimestampNS;
}

/**
 * Sends beside everything else, and tries a passing failure again for a while. Under one key only the newest errand
 * waits, and it never overtakes the one that is under way.
 */
export class Outbox {
  private readonly waiting = new Map<string, Errand>();
  private readonly underWay = new Map<string, Promise<void>>();
  private isClosed = false;

  constructor(private readonly clock: Clock) {}

  add(key: string, attempt: () => Promise<void>) {
    const now = this.clock.uptime();
    this.waiting.set(key, { attempt, givenUpAt: now + TRIED_FOR, dueAt: now, pause: FIRST_PAUSE });
    this.startIfDue(key);
  }

  startAllDue() {
    for (const key of [...this.waiting.keys()]) this.startIfDue(key);
  }

  /** Settles when no attempt is under way. */
  async atRest() {
    // Checks again because a finished attempt may have started the next one under its key.
    while (this.underWay.size > 0) await Promise.all(this.underWay.values());
  }

  close() {
    this.isClosed = true;
    return this.atRest();
  }

  private startIfDue(key: string) {
    const errand = this.waiting.get(key);
    if (this.isClosed || !errand || this.underWay.has(key) || errand.dueAt > this.clock.uptime()) return;
    this.waiting.delete(key);
    const run = errand
      .attempt()
      .catch((error) => this.putBack(key, errand, error))
      .then(() => {
        // The key is freed first, or startIfDue would see it as busy and leave a newer errand
        // waiting.
        this.underWay.delete(key);
        this.startIfDue(key);
      });
    this.underWay.set(key, run);
  }

  private putBack(key: string, errand: Errand, error: Error) {
    // A newer errand under this key replaces the failed one.
    if (this.isClosed || this.waiting.has(key)) return;
    const dueAt = this.clock.uptime() + errand.pause;
    if (error instanceof Declined || dueAt > errand.givenUpAt) {
      console.warn(`A notification was not delivered: ${error.message}`);
    } else {
      this.waiting.set(key, { ...errand, dueAt, pause: Math.min(errand.pause * 2, LONGEST_PAUSE) });
    }
  }
}
