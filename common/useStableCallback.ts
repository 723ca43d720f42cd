import { useCallback, useRef } from 'react';

/** One identity for the view's life; a call runs the function of the latest draw. */
export function useStableCallback<Args extends unknown[], Result>(
  callback: (...args: Args) => Result,
): (...args: Args) => Result {
  const latest = useRef(callback);
  // Written while drawing, because lists call their row functions before any effect has run.
  latest.current = callback;
  return useCallback((...args: Args) => latest.current(...args), []);
}
