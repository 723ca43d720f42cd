import { runGuarded } from '../events';

/** Holds back publishing until a whole frame or answer is applied: a thousand missed messages are one new list. */
export class Batch {
  /** For an offline store: whatever changes the client's records passes here. */
  onApplied?: () => void;
  private readonly due = new Set<() => void>();
  private isOpen = false;

  run<Result>(work: () => Result): Result {
    if (this.isOpen) return work();
    this.isOpen = true;
    try {
      return work();
    } finally {
      for (const publish of this.due) {
        this.due.delete(publish);
        runGuarded(publish);
      }
      this.isOpen = false;
      this.onApplied?.();
    }
  }

  /** Runs at the end of the batch, once however often it was asked for; outside a batch, at once. */
  schedule(publish: () => void): void {
    this.run(() => this.due.add(publish));
  }
}
