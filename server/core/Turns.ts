import { FairQueue } from './FairQueue';

/** In each turn of the event loop everybody's first piece of work begins, and more of them for so many milliseconds. */
export class Turns {
  private readonly waiting = new FairQueue<() => void>();
  /** For whom this turn has begun something. */
  private readonly served = new Set<string>();
  private endsAt = 0;

  constructor(private readonly ms: number) {}

  /** Calls `work` at once or in a later turn. What it leads to after this turn counts beforehand, as `laterMs`. */
  begin(owner: string, work: () => void, laterMs = 0) {
    if (this.served.size === 0) this.start();
    const run = () => {
      this.served.add(owner);
      this.endsAt -= laterMs;
      work();
    };
    const hasTime = !this.served.has(owner) || performance.now() < this.endsAt;
    if (hasTime && this.waiting.countOf(owner) === 0) run();
    else this.waiting.add(owner, run);
  }

  waitingOf(owner: string): number {
    return this.waiting.countOf(owner);
  }

  private start() {
    this.endsAt = performance.now() + this.ms;
    setImmediate(() => this.goOn());
  }

  private async goOn() {
    this.served.clear();
    if (this.waiting.isEmpty) return;
    this.start();
    for (let firsts = this.waiting.owners; firsts > 0 || performance.now() < this.endsAt; firsts--) {
      const run = this.waiting.next();
      if (!run) return;
      run();
      // What a promise sets off is done before this settles, and so counts too.
      await new Promise(process.nextTick);
    }
  }
}
