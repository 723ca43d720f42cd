import type { Ref } from 'react';

/** Fills a caller's reference, be it a function or a record. */
export function setRef<Value>(ref: Ref<Value> | undefined, value: Value | null) {
  if (typeof ref === 'function') ref(value);
  else if (ref) ref.current = value;
}
