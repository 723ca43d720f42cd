import { tooMuch } from './errors';

/** Browsers and phones ask for a few pictures at a time. */
const MAX_WAITING = 200;

/** Waiting work: everybody's next piece comes before anybody's second. */
export class FairQueue<Job> {
  /** Whoever is first has waited longest. */
  private readonly lines = new Map<string, Job[]>();

  get isEmpty(): boolean {
    return this.lines.size === 0;
  }

  get owners(): number {
    return this.lines.size;
  }

  countOf(owner: string): number {
    return this.lines.get(owner)?.length ?? 0;
  }

  add(owner: string, job: Job) {
    const line = this.lines.get(owner);
    if (line) line.push(job);
    else this.lines.set(owner, [job]);
  }

  next(): Job | undefined {
    return this.take((line) => line.shift());
  }

  /** What somebody asked for last is what they look at. */
  newest(): Job | undefined {
    return this.take((line) => line.pop());
  }

  private take(from: (line: Job[]) => Job | undefined): Job | undefined {
    for (const [owner, line] of this.lines) {
      const job = from(line);
      this.lines.delete(owner);
      if (line.length > 0) this.lines.set(owner, line);
      return job;
    }
    return undefined;
  }
}

type Job = () => Promise<void>;

/** Whose turn it is, and of what among their own. */
export type Turn = [owner: string, kind?: string];

/**
 * Does so many jobs at once: everybody's in turn, of one person each kind in turn, and of a kind the newest first. Too
 * many of a kind are refused, since whoever hangs up leaves theirs behind.
 */
export class Workers {
  private readonly owners = new Map<string, FairQueue<Job>>();
  /** One for each job. */
  private readonly turns = new FairQueue<FairQueue<Job>>();
  private idle: number;

  constructor(count: number) {
    this.idle = count;
  }

  async do<Result>([owner, kind = '']: Turn, work: () => Promise<Result>): Promise<Result> {
    const waiting = this.owners.get(owner) ?? new FairQueue();
    if (waiting.countOf(kind) >= MAX_WAITING) throw tooMuch();
    return new Promise((resolve, reject) => {
      waiting.add(kind, () => work().then(resolve, reject));
      this.owners.set(owner, waiting);
      this.turns.add(owner, waiting);
      void this.doNext();
    });
  }

  private async doNext(): Promise<void> {
    if (this.turns.isEmpty) this.owners.clear();
    const job = this.idle > 0 && this.turns.next()?.newest();
    if (!job) return;
    this.idle -= 1;
    await job();
    this.idle += 1;
    return this.doNext();
  }
}
