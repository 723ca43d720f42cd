import { flushSync } from 'react-dom';
import { vi } from 'vitest';

/** Holds back every timer of that length, however slow the machine is. The result lets them go. */
export function holdTimers(length: number) {
  const held: (() => void)[] = [];
  const start = window.setTimeout.bind(window);
  const spy = vi
    .spyOn(window, 'setTimeout')
    .mockImplementation(((run: () => void, ms?: number) =>
      ms === length ? held.push(run) : start(run, ms)) as typeof setTimeout);
  return () => {
    spy.mockRestore();
    flushSync(() => {
      for (const run of held) run();
    });
  };
}
