export const isPlainRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && Object.getPrototypeOf(value) === Object.prototype;

export const sameItems = (a?: unknown[], b?: unknown[]): boolean =>
  a?.length === b?.length && (a ?? []).every((item, index) => item === b?.[index]);

function reuseList(previous: unknown[], next: unknown[]): unknown[] {
  const items = next.map((item, index) => reuse(previous[index], item));
  if (sameItems(previous, items)) return previous;
  return sameItems(next, items) ? next : items;
}

function reuseRecord(previous: Record<string, unknown>, next: Record<string, unknown>): object {
  const keys = Object.keys(previous);
  const fields = Object.entries(next).map(([key, value]) => [key, reuse(previous[key], value)] as const);
  const isSame =
    fields.length === keys.length &&
    fields.every(([key, value], index) => key === keys[index] && value === previous[key]);
  if (isSame) return previous;
  return fields.every(([key, value]) => value === next[key]) ? next : Object.fromEntries(fields);
}

/**
 * Gives the content of `next`, made of the objects of `previous` wherever those are equal. The order of keys is
 * content: it is the order of members and of reactions on screen.
 */
export function reuse<T>(previous: unknown, next: T): T {
  if (previous === next) return next;
  if (Array.isArray(previous) && Array.isArray(next)) return reuseList(previous, next) as T;
  if (isPlainRecord(previous) && isPlainRecord(next)) return reuseRecord(previous, next) as T;
  return next;
}

/** Leaves out the fields that are undefined. */
export function compact<T extends object>(record: T): T {
  const kept: Partial<T> = {};
  for (const key in record) if (record[key] !== undefined) kept[key] = record[key];
  return kept as T;
}

/**
 * `record` without the `dropped` fields and with the `added` ones, none of them undefined. For what is done to every
 * message: a rest and a spread say the same, and take several times as long.
 */
export function reshape<T extends object, Dropped extends string, Added extends object>(
  record: T,
  dropped: ReadonlySet<Dropped>,
  added: Added,
): Omit<T, Dropped> & Added {
  const shaped: Record<string, unknown> = {};
  for (const key in record)
    if (record[key] !== undefined && !dropped.has(key as string as Dropped)) shaped[key] = record[key];
  for (const key in added) if (added[key] !== undefined) shaped[key] = added[key];
  return shaped as Omit<T, Dropped> & Added;
}
