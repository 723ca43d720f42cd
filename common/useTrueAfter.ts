import { useEffect, useState } from 'react';

/** Turns true once `condition` has held for that long, and stays so. */
export function useTrueAfter(ms: number, condition = true): boolean {
  const [hasPassed, setHasPassed] = useState(false);
  useEffect(() => {
    if (!condition) return;
    const timer = setTimeout(() => setHasPassed(true), ms);
    return () => clearTimeout(timer);
  }, [condition, ms]);
  return hasPassed;
}
