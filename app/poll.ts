import { appState } from '../platform';

interface Schedule {
  everyMs: number;
  /** Skips the timer's turns while the app is in the background. */
  onlyInFront?: boolean;
  /** Also runs each time the app comes to the front. */
  onComingToFront?: boolean;
}

/** Runs `task` at once and then by the schedule, never waiting for an earlier run. Returns the undo. */
export function poll(task: () => unknown, { everyMs, onlyInFront, onComingToFront }: Schedule): () => void {
  task();
  const timer = setInterval(() => {
    if (!onlyInFront || appState.isActive()) task();
  }, everyMs);
  const stopListening = onComingToFront ? appState.onActive(task) : undefined;
  return () => {
    clearInterval(timer);
    stopListening?.();
  };
}
