export type DeepPartial<T> = T extends unknown[]
  ? T
  : T extends object
    ? { [K in keyof T]?: DeepPartial<T[K]> }
    : T;

export function isPlainRecord(value: unknown): value is Record<string, unknown> {
  return typeof value === 'object' && value !== null && Object.getPrototypeOf(value) === Object.prototype;
}

function copyOf(value: unknown): unknown {
  if (Array.isArray(value)) return value.map(copyOf);
  return isPlainRecord(value) ? layOver({}, value) : value;
}

function layOver(result: Record<string, unknown>, source: object) {
  for (const [key, value] of Object.entries(source)) {
    const held = result[key];
    if (isPlainRecord(value) && isPlainRecord(held)) layOver(held, value);
    else if (value !== undefined) result[key] = copyOf(value);
  }
  return result;
}

/**
 * A copy of `target` with `source` laid over it: records merge by key, unset values are skipped, anything else
 * replaces. The result shares no record and no list with either.
 */
export function deepMerge<Target extends object>(target: Target, source?: object | null): Target {
  return layOver(layOver({}, target), source ?? {}) as Target;
}
