import { useRef, useState } from 'react';
import { useStableCallback } from './useStableCallback';

const isPlain = (value: unknown): value is Record<string, unknown> =>
  Array.isArray(value) || (Boolean(value) && Object.getPrototypeOf(value) === Object.prototype);

/** Records, lists and dates are compared by what they say, and everything else by identity. */
export function isAlike(one: unknown, other: unknown): boolean {
  if (Object.is(one, other)) return true;
  if (one instanceof Date && other instanceof Date) return one.getTime() === other.getTime();
  if (!isPlain(one) || !isPlain(other)) return false;
  const names = Object.keys(one);
  return (
    names.length === Object.keys(other).length &&
    names.every((name) => name in other && isAlike(one[name], other[name]))
  );
}

/** The record or list of the last draw, for as long as a new one says the same. */
export function useAlike<Value>(value: Value): Value {
  const held = useRef(value);
  if (!isAlike(held.current, value)) held.current = value;
  return held.current;
}

type Handler = (...args: unknown[]) => unknown;

/** The same fields, with each function replaced by one that lasts and calls that of the latest draw. */
export function useLastingHandlers<Handlers extends object>(handlers: Handlers): Handlers {
  const callLatest = useStableCallback((name: string, args: unknown[]) =>
    (handlers as Record<string, Handler | undefined>)[name]?.(...args),
  );
  const [lasting] = useState<Record<string, Handler>>({});
  const fields = Object.entries(handlers).map(([name, value]) => {
    if (typeof value !== 'function') return [name, value];
    lasting[name] ??= (...args) => callLatest(name, args);
    return [name, lasting[name]];
  });
  return Object.fromEntries(fields);
}
