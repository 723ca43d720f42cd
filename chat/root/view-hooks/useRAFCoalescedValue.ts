import { useEffect, useRef, useState } from 'react';

/** While enabled, the result follows the value at most once a frame. */
export function useRAFCoalescedValue<T>(value: T, enabled: boolean): T {
  const [shown, setShown] = useState(() => value);
  const latest = useRef(value);
  const frame = useRef<number>(undefined);

  useEffect(() => {
    if (!enabled || Object.is(value, latest.current)) return;
    latest.current = value;
    frame.current ??= requestAnimationFrame(() => {
      frame.current = undefined;
      setShown(() => latest.current);
    });
  }, [enabled, value]);

  useEffect(
    () => () => {
      if (frame.current !== undefined) cancelAnimationFrame(frame.current);
      frame.current = undefined;
    },
    [],
  );

  return enabled ? shown : value;
}
