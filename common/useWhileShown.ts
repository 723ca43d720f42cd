import { useEffect, useRef } from 'react';

/** Goes on only while the view is there: after a slow answer or a slide, another may stand in its place. */
export function useWhileShown<Args extends unknown[], Result>(goOn: (...args: Args) => Result) {
  // True from the start: the effects of a view's children run before its own.
  const isShown = useRef(true);
  useEffect(() => {
    isShown.current = true;
    return () => {
      isShown.current = false;
    };
  }, []);

  return (...args: Args) => (isShown.current ? goOn(...args) : undefined);
}
