import { useLayoutEffect, useState } from 'react';
import { aim } from './presses';

/** Until then a finger that was sent before something moved may still come down. */
const SEEN_MS = 400;

/**
 * For what changes by itself: true after each change until somebody has had time to see what stands there now. Until
 * then it must take no press.
 */
export function useUnseen(what: unknown, ms = SEEN_MS): boolean {
  const [held, setHeld] = useState({ isFresh: false, what });
  if (!Object.is(held.what, what)) setHeld({ isFresh: true, what });
  useLayoutEffect(() => {
    if (!held.isFresh) return;
    aim.renew();
    const timer = setTimeout(() => setHeld({ isFresh: false, what: held.what }), ms);
    return () => clearTimeout(timer);
  }, [held, ms]);
  return held.isFresh;
}
