import type { Message } from '../records';
import type { Outgoing } from './MessageOperations';

/** Gives nothing once the message is no longer to be sent. */
type Prepare = (version: Outgoing, isLatest: () => boolean) => Promise<Message | undefined>;

/** What a message on its way is to say. Its writer may change that until the service has it. */
export class Wording {
  /** Settles with the sending. */
  sent: Promise<void> = Promise.resolve();
  /** Why a message that arrived in earlier words keeps them. */
  refusal?: unknown;
  private ready: ReturnType<Prepare>;

  constructor(
    public latest: Outgoing,
    private readonly prepare: Prepare,
  ) {
    this.ready = this.getReady();
  }

  change(latest: Outgoing): void {
    this.latest = latest;
    this.ready = this.getReady();
  }

  /** The latest words, with their files. What became of an earlier version's files is of no matter. */
  async whenReady(): Promise<Message | undefined> {
    const { ready } = this;
    await ready.catch(() => {});
    if (ready !== this.ready) return this.whenReady();
    return ready;
  }

  private getReady(): ReturnType<Prepare> {
    const { latest } = this;
    const ready = this.prepare(latest, () => this.latest === latest);
    // It may fail before its turn comes, when nobody looks yet.
    ready.catch(() => {});
    return ready;
  }
}
