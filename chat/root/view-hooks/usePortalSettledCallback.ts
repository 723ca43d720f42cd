import { useEffect, useRef } from 'react';
import { useStableCallback } from '../useStableCallback';

/** Runs the callback two frames later, when moved content is back in its place. Only the last call counts. */
export function usePortalSettledCallback<Args extends unknown[]>(callback: (...args: Args) => unknown) {
  const run = useStableCallback(callback);
  const frame = useRef(0);

  useEffect(() => () => cancelAnimationFrame(frame.current), []);

  return useStableCallback((...args: Args) => {
    cancelAnimationFrame(frame.current);
    frame.current = requestAnimationFrame(() => {
      frame.current = requestAnimationFrame(() => run(...args));
    });
  });
}
