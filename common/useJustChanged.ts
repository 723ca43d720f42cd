import { useEffect, useState } from 'react';

/** True for so long after each change: what then stands there must not take a press that was meant for what was. */
export function useJustChanged(value: unknown, ms: number): boolean {
  const [held, setHeld] = useState({ value, isFresh: false });
  if (!Object.is(held.value, value)) setHeld({ value, isFresh: true });
  useEffect(() => {
    if (!held.isFresh) return;
    const timer = setTimeout(() => setHeld({ value: held.value, isFresh: false }), ms);
    return () => clearTimeout(timer);
  }, [held, ms]);
  return held.isFresh;
}
