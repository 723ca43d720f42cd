import { useEffect, useState } from 'react';

/** True for so long after `condition` has ended: what then stands there must not take a press that was meant for it. */
export function useTrueJustAfter(condition: boolean, ms: number): boolean {
  const [hasHeld, setHasHeld] = useState(condition);
  useEffect(() => {
    if (condition) return setHasHeld(true);
    if (!hasHeld) return;
    const timer = setTimeout(() => setHasHeld(false), ms);
    return () => clearTimeout(timer);
  }, [condition, hasHeld, ms]);
  return hasHeld && !condition;
}
