export type Cancel = () => void;

/** A connection's pauses and limits, in milliseconds. */
export const CONNECTION_TIMING = {
  firstRetry: 250,
  longestRetry: 8000,
  welcomeLimit: 15_000,
  /** Takes the place of `welcomeLimit` for the first socket after one that worked, unless that was slow to open. */
  returnLimit: 15_000,
  pingInterval: 20_000,
  pongLimit: 8000,
};
type ConnectionTiming = typeof CONNECTION_TIMING;

/** Every timer of a client, so that disconnecting can end them all. */
export class Timers<Timing extends ConnectionTiming = ConnectionTiming> {
  private readonly running = new Map<Cancel, (() => void) | undefined>();
  private isStopped = false;

  constructor(readonly timing: Timing) {}

  after(ms: number, run: () => void): Cancel {
    return this.schedule(ms, run);
  }

  /** Ends early when the timers are stopped. */
  sleep(ms: number): Promise<void> {
    return new Promise((resolve) => void this.schedule(ms, resolve, resolve));
  }

  /** Grows with each failure, and is spread so that a restarted server does not meet all its clients at once. */
  retryPause(failures: number): number {
    const { firstRetry, longestRetry } = this.timing;
    return Math.min(firstRetry * 2 ** failures, longestRetry) * (0.5 + Math.random() / 2);
  }

  start(): void {
    this.isStopped = false;
  }

  stop(): void {
    this.isStopped = true;
    for (const [cancel, onStop] of this.running) {
      cancel();
      onStop?.();
    }
  }

  private schedule(ms: number, run: () => void, onStop?: () => void): Cancel {
    if (this.isStopped) {
      onStop?.();
      return () => {};
    }
    const cancel = () => {
      clearTimeout(handle);
      this.running.delete(cancel);
    };
    const handle = setTimeout(() => {
      cancel();
      run();
    }, ms);
    this.running.set(cancel, onStop);
    return cancel;
  }
}
