/** One page of a list that is sorted by a number, falling unless it `rises`, which is also the cursor. */
export function pageOf<Item>(
  items: Item[],
  keyOf: (item: Item) => number,
  { limit, next }: { limit: number; next?: string },
  rises = false,
): { items: Item[]; next?: string } {
  const sign = rises ? 1 : -1;
  const rest = items
    .filter((item) => !next || sign * (keyOf(item) - Number(next)) > 0)
    .sort((a, b) => sign * (keyOf(a) - keyOf(b)));
  const last = rest.length > limit ? rest[limit - 1] : undefined;
  return { items: rest.slice(0, limit), next: last && String(keyOf(last)) };
}
