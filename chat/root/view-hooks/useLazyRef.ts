import { type RefObject, useRef } from 'react';

/** A reference whose value is made at the first draw, not at every one. */
export function useLazyRef<T>(initialise: () => T): RefObject<T> {
  const ref = useRef<T | null>(null);
  if (ref.current === null) ref.current = initialise();
  return ref as RefObject<T>;
}
