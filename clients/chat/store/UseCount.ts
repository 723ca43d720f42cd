import type { Unsubscribe } from './StateStore';

/** Counts uses that may run side by side, and tells when the first begins and when the last ends. */
export class UseCount {
  private readonly uses = new Set<object>();

  constructor(private readonly onChange: (isUsed: boolean) => void) {}

  get isUsed(): boolean {
    return this.uses.size > 0;
  }

  /** The undo ends only its own use, however often it is called. */
  add(): Unsubscribe {
    const use = {};
    if (this.uses.add(use).size === 1) this.onChange(true);
    return () => {
      if (this.uses.delete(use) && !this.isUsed) this.onChange(false);
    };
  }
}
