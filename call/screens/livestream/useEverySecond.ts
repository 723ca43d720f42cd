/*
 * Runs a callback once a second for as long as a flag is set, and stops when unmounted.
 */
import { useEffect } from 'react';
import { useStableCallback } from '../../../common';

export function useEverySecond(isTicking: boolean, tick: () => void) {
  const latestTick = useStableCallback(tick);
  useEffect(() => {
    if (!isTicking) return;
    const ticker = setInterval(latestTick, 1000);
    return () => clearInterval(ticker);
  }, [isTicking, latestTick]);
}
