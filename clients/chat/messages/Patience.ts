import { isNetworkError, noNetworkError } from '../../shared';
import type { DravelChat } from '../DravelChat';

/** However late it is, a missing answer on a live connection gets this many tries. */
const LEAST_ATTEMPTS = 3;

/** Carries a chat's outgoing messages through a lift or a tunnel: for `reconnectionGrace`, and no longer. */
export class Patience {
  private waiting = 0;
  private gaveUpAt = 0;

  constructor(private readonly client: DravelChat) {}

  get isWaiting(): boolean {
    return this.waiting > 0;
  }

  /**
   * Tries `work` for as long as only the connection is missing. The time counts from `since`, else from the first
   * failure. Gives nothing once the result is no longer wanted.
   */
  async persist<Result>(work: () => Promise<Result>, isWanted: () => boolean, since?: number) {
    // It stood in line behind one that was given up, and must not overtake that hours later.
    if (since !== undefined && since < this.gaveUpAt && this.isOver(since)) throw noNetworkError();
    try {
      return await work();
    } catch (error) {
      if (!isNetworkError(error)) throw error;
      this.waiting += 1;
      return await this.retry(work, isWanted, since ?? Date.now()).finally(() => this.waiting--);
    }
  }

  private async retry<Result>(work: () => Promise<Result>, isWanted: () => boolean, since: number) {
    for (let failures = 1; ; failures++) {
      const isHiccup = failures < LEAST_ATTEMPTS && this.client.wsConnection.isHealthy;
      const pausedAt = Date.now();
      await this.pause(failures);
      if (!isWanted()) return undefined;
      // By the clock, and after the pause: a phone's timers stand still in the background.
      if (this.isOver(since) && (!isHiccup || this.hasSlept(pausedAt))) break;
      try {
        return await work();
      } catch (error) {
        if (!isNetworkError(error)) throw error;
      }
    }
    this.gaveUpAt = Date.now();
    throw noNetworkError();
  }

  private isOver(since: number): boolean {
    return Date.now() - since >= this.client.timers.timing.reconnectionGrace;
  }

  private hasSlept(pausedAt: number): boolean {
    return Date.now() - pausedAt > this.client.timers.timing.welcomeLimit;
  }

  /** Ends early when the connection is back. */
  private async pause(failures: number): Promise<void> {
    const { timers } = this.client;
    let stopListening = () => {};
    const isBack = new Promise((resolve) => {
      stopListening = this.client.on('connection.recovered', resolve).unsubscribe;
    });
    await Promise.race([isBack, timers.sleep(timers.retryPause(failures))]);
    stopListening();
  }
}
