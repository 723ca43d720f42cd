import type { Device } from './Device';
import type { Members } from './runtime';

const FRAME_MS = 16;

/** The turns of one run of the app. What throws in one is a fault, and nothing runs once it is stopped. */
export class Loop {
  private readonly timers = new Map<number, NodeJS.Timeout>();
  private readonly overdue = new Map<number, () => void>();
  private readonly wakers = new Set<object>();
  private lastId = 0;
  private isStopped = false;

  constructor(private readonly device: Pick<Device, 'faults' | 'power'>) {}

  /** The app's own timers. Android holds them back unless the app is in front or runs a headless task. */
  readonly timerGlobals: Members = {
    setTimeout: (work, delay, ...args) => this.setTimer(() => work(...args), delay),
    setInterval: (work, delay, ...args) => this.setTimer(() => work(...args), delay, true),
    requestAnimationFrame: (draw) => this.setTimer(() => draw(performance.now()), FRAME_MS),
    clearTimeout: (id) => this.cancel(id),
    clearInterval: (id) => this.cancel(id),
    cancelAnimationFrame: (id) => this.cancel(id),
  };

  /** Lets the app's timers run, until the undo that it returns. */
  keepAwake(): () => void {
    const waker = {};
    this.wakers.add(waker);
    for (const [id, work] of this.overdue) this.later(work, 0, id);
    this.overdue.clear();
    return () => void this.wakers.delete(waker);
  }

  /** A turn that the native side starts, also in the background. */
  later(work: () => void, delay = 0, id = ++this.lastId) {
    if (this.isStopped) return id;
    const turn = () => this.timers.delete(id) && this.guard(work);
    const timer = setTimeout(() => this.device.power.run(turn), delay);
    this.timers.set(id, timer);
    return id;
  }

  nextFrame(draw: (time: number) => void) {
    this.later(() => draw(performance.now()), FRAME_MS);
  }

  guard(work: () => void) {
    try {
      if (!this.isStopped) work();
    } catch (error) {
      this.fail((error as Error)?.stack ?? String(error));
    }
  }

  fail(fault: string) {
    if (!this.isStopped) this.device.faults.push(fault);
  }

  stop() {
    this.isStopped = true;
    for (const timer of this.timers.values()) clearTimeout(timer);
  }

  private setTimer(work: () => void, delay: number, repeats = false) {
    const due = () => {
      if (this.wakers.size === 0) return void this.overdue.set(id, due);
      if (repeats) this.later(due, delay, id);
      work();
    };
    const id = this.later(due, delay);
    return id;
  }

  private cancel(id: number) {
    clearTimeout(this.timers.get(id));
    this.timers.delete(id);
    this.overdue.delete(id);
  }
}
