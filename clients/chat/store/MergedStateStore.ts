import { StateStore, type Unsubscribe } from './StateStore';

export type Patch<T> = (value: T) => T;

/** Tells a function that makes the next value from a plain value. */
export const isPatch = <T>(value: T | Patch<T>): value is Patch<T> => typeof value === 'function';

/** Shows two stores as one, the second's fields over the first's, until it is disposed of. */
export class MergedStateStore<A extends object, B extends object> extends StateStore<A & B> {
  readonly dispose: Unsubscribe;

  constructor(first: StateStore<A>, second: StateStore<B>) {
    const merged = () => ({ ...first.getLatestValue(), ...second.getLatestValue() });
    super(merged());
    const follow = () => this.next(merged());
    const subscriptions = [first.subscribe(follow), second.subscribe(follow)];
    this.dispose = () => {
      for (const unsubscribe of subscriptions) unsubscribe();
    };
  }
}
