/** One page of a list that is sorted by a falling number, which is also the cursor. */
export function pageOf<Item>(
  items: Item[],
  keyOf: (item: Item) => number,
  { limit, next }: { limit: number; next?: string },
): { items: Item[]; next?: string } {
  const rest = items
    .filter((item) => !next || keyOf(item) < Number(next))
    .sort((a, b) => keyOf(b) - keyOf(a));
  const last = rest.length > limit ? rest[limit - 1] : undefined;
  return { items: rest.slice(0, limit), next: last && String(keyOf(last)) };
}
