import { msToNs, nowNs } from '../../clients/protocol';
import type { Clock } from '../core/clock';

/** Goes with the real time, and jumps ahead when told. Repeated tasks run only at a jump. */
export class TestClock implements Clock {
  private aheadMs = 0;
  private wrongMs = 0;
  private readonly tasks = new Set<() => Promise<void>>();

  now() {
    return this.uptime() + msToNs(this.wrongMs);
  }

  uptime() {
    return nowNs() + msToNs(this.aheadMs);
  }

  every(_ms: number, task: () => Promise<void>) {
    this.tasks.add(task);
    return () => void this.tasks.delete(task);
  }

  /** Sets it wrong by so much, or with 0 right again, while no time passes. */
  setWrongBy(ms: number) {
    this.wrongMs = ms;
  }

  /** Chat tokens run out after an hour: `TestServer.refresh` gets a new one. */
  async advance(ms: number) {
    this.aheadMs += ms;
    for (const task of this.tasks) await task();
  }
}
