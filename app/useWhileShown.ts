import { useEffect, useRef } from 'react';

/** For a change of screen that waits for the service: on a slow line the member may have gone elsewhere by then. */
export function useWhileShown<Args extends unknown[]>(goOn: (...args: Args) => void) {
  const isShown = useRef(false);
  useEffect(() => {
    isShown.current = true;
    return () => {
      isShown.current = false;
    };
  }, []);

  return (...args: Args) => {
    if (isShown.current) goOn(...args);
  };
}
