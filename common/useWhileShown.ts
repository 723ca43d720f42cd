import { useEffect, useRef } from 'react';

/** Goes on only while the view is there: after a slow answer or a slide, another may stand in its place. */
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
