export type Unsubscribe = () => void;
type Listener<T> = (value: T) => void;
type Preprocessor<T> = (next: T, previous?: T) => void;

const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' &&
  value !== null &&
  (Array.isArray(value) || Object.getPrototypeOf(value) === Object.prototype);

/** Two picks are equal when they are identical, or plain records or lists whose fields are each identical. */
export function arePicksEqual(a: unknown, b: unknown): boolean {
  if (Object.is(a, b)) return true;
  if (!isRecord(a) || !isRecord(b)) return false;
  const keys = Object.keys(a);
  return keys.length === Object.keys(b).length && keys.every((key) => key in b && Object.is(a[key], b[key]));
}

/** Holds one record and tells its subscribers of every replacement, synchronously. */
export class StateStore<T extends object> {
  // Wrapped, so that one function can be registered twice and each undo ends only its own registration.
  private readonly listeners = new Set<{ run: Listener<T> }>();
  private readonly preprocessors = new Set<{ run: Preprocessor<T> }>();
  private value: T;

  constructor(initial: T) {
    this.value = initial;
  }

  getLatestValue(): T {
    return this.value;
  }

  next(value: T): void {
    if (value === this.value) return;
    for (const step of this.preprocessors) step.run(value, this.value);
    this.value = value;
    for (const listener of [...this.listeners]) {
      // A listener may have written again; the rest must not be handed the older record after the newer.
      if (this.value !== value) return;
      if (this.listeners.has(listener)) listener.run(value);
    }
  }

  /** A key given as undefined clears that field. */
  partialNext(patch: Partial<T>): void {
    this.next({ ...this.value, ...patch });
  }

  /** The listener hears of later changes only. */
  subscribe(listener: Listener<T>): Unsubscribe {
    const entry = { run: listener };
    this.listeners.add(entry);
    return () => void this.listeners.delete(entry);
  }

  /** The handler runs at once, and then whenever the pick is no longer equal. */
  subscribeWithSelector<S>(selector: (value: T) => S, handler: (picked: S) => void): Unsubscribe {
    let picked = selector(this.value);
    const unsubscribe = this.subscribe((value) => {
      const next = selector(value);
      if (arePicksEqual(picked, next)) return;
      picked = next;
      handler(next);
    });
    handler(picked);
    return unsubscribe;
  }

  /** The step sees each new record before any subscriber, and may complete its items in place. */
  addPreprocessor(step: Preprocessor<T>): Unsubscribe {
    const entry = { run: step };
    this.preprocessors.add(entry);
    return () => void this.preprocessors.delete(entry);
  }
}
