export type SearchSort = readonly { field: string; direction: 1 | -1 }[];

/** One value, or one of several. */
export type OneOf = string | { $in: string[] };

export const valuesOf = (condition?: OneOf) => (typeof condition === 'string' ? [condition] : condition?.$in);

/** Passing over a condition would find more than was asked for. One without a value asks nothing. */
export function refuseOthers(conditions: object): void {
  const [name] = Object.entries(conditions).find(([, value]) => value !== undefined) ?? [];
  if (name) throw new Error(`The service cannot search by "${name}".`);
}

/** The direction of a sort by `field`, the only one that the service knows for these items. */
export function directionOf(sort: SearchSort, field: string): 1 | -1 | undefined {
  const [first] = sort;
  if (first && first.field !== field) throw new Error(`The service cannot sort by "${first.field}".`);
  return first?.direction;
}
