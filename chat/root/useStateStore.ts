import { useCallback, useMemo, useRef, useSyncExternalStore } from 'react';
import { arePicksEqual, type StateStore } from '../../clients/chat';

type ReadableStore<T extends object> = Pick<StateStore<T>, 'getLatestValue' | 'subscribe'>;

/** Follows a part of a store: the view redraws only when a picked field changed. */
export function useStateStore<T extends object, S>(store: ReadableStore<T>, selector: (value: T) => S): S;
export function useStateStore<T extends object, S>(
  store: ReadableStore<T> | undefined,
  selector: (value: T) => S,
): S | undefined;
export function useStateStore<T extends object, S>(
  store: ReadableStore<T> | undefined,
  selector: (value: T) => S,
) {
  const lastPick = useRef<S>(undefined);
  const subscribe = useCallback((onChange: () => void) => store?.subscribe(onChange) ?? (() => {}), [store]);

  // The selector runs once for each record, not on every read: it may call functions that return new lists.
  const read = useMemo(() => {
    let seen: T | undefined;
    let picked: S | undefined;
    return () => {
      const value = store?.getLatestValue();
      if (value && value !== seen) {
        seen = value;
        const next = selector(value);
        picked = arePicksEqual(lastPick.current, next) ? lastPick.current : next;
        lastPick.current = picked;
      }
      return picked;
    };
  }, [store, selector]);

  return useSyncExternalStore(subscribe, read);
}
