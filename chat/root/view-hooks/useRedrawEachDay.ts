import { useSyncExternalStore } from 'react';
import { appState } from '../../../platform';

const MINUTE_MS = 60_000;

const listeners = new Set<() => void>();
let stopWatching: (() => void) | undefined;

/** It looks at every full minute: one long timer would stand still while the device sleeps. */
function watchClock() {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const look = () => {
    clearTimeout(timer);
    timer = setTimeout(look, MINUTE_MS - (Date.now() % MINUTE_MS));
    for (const listener of listeners) listener();
  };
  look();
  const stopListening = appState.onActive(look);
  return () => {
    clearTimeout(timer);
    stopListening();
  };
}

function subscribe(listener: () => void) {
  if (listeners.size === 0) stopWatching = watchClock();
  listeners.add(listener);
  return () => {
    listeners.delete(listener);
    if (listeners.size === 0) stopWatching?.();
  };
}

const startOfToday = () => new Date().setHours(0, 0, 0, 0);

/**
 * For a view that says "Today" or "Yesterday", or a time: the device may come into another time zone. Gives the start
 * of the day, which changes with both, for what it remembers.
 */
export const useRedrawEachDay = (): number => useSyncExternalStore(subscribe, startOfToday);
