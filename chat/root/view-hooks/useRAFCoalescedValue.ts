import { useEffect, useReducer, useRef } from 'react';

/** While enabled, the result follows the value at most once a frame. */
export function useRAFCoalescedValue<T>(value: T, enabled: boolean): T {
  const [, redraw] = useReducer((frames: number) => frames + 1, 0);
  const shown = useRef(value);
  const latest = useRef(value);
  const frame = useRef<number>(undefined);
  // Kept up to date, so that switching it on does not bring back an old value.
  if (!enabled) shown.current = value;

  useEffect(() => {
    latest.current = value;
    if (Object.is(value, shown.current)) return;
    frame.current ??= requestAnimationFrame(() => {
      frame.current = undefined;
      shown.current = latest.current;
      redraw();
    });
  }, [value]);

  useEffect(
    () => () => {
      if (frame.current !== undefined) cancelAnimationFrame(frame.current);
      frame.current = undefined;
    },
    [],
  );

  return shown.current;
}
