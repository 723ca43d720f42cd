import { useMemo, useSyncExternalStore } from 'react';
import type { Observable } from 'rxjs';

const whole = <Value>(value: Value) => value;

/**
 * The latest value of an observable that holds one, or what `pick` makes of it; `fallback` without an observable.
 * Redraws only when that is no longer identical. `pick` must keep its identity.
 */
export function useObservable<Value>(source$: Observable<Value> | undefined, fallback: Value): Value;
export function useObservable<Value, Picked>(
  source$: Observable<Value> | undefined,
  fallback: Picked,
  pick: (value: Value) => Picked,
): Picked;
export function useObservable(
  source$: Observable<unknown> | undefined,
  fallback: unknown,
  pick: (value: unknown) => unknown = whole,
) {
  const store = useMemo(() => {
    let latest: { value: unknown } | undefined;
    const subscribe = (notify: () => void) => {
      const subscription = source$?.subscribe((value) => {
        latest = { value: pick(value) };
        notify();
      });
      return () => subscription?.unsubscribe();
    };
    // The first draw has the value already.
    subscribe(() => {})();
    return { subscribe, latest: () => latest };
  }, [source$, pick]);

  return useSyncExternalStore(store.subscribe, () => {
    const latest = store.latest();
    return latest ? latest.value : fallback;
  });
}
