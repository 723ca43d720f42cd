/** Of letters. */
export const ANSWER_LENGTH = 512 * 1024;

/** What one answer may carry: everybody waits while it is put together. One of ordinary messages is far shorter. */
export class Room {
  constructor(private left = ANSWER_LENGTH) {}

  get isFull() {
    return this.left <= 0;
  }

  take<Item>(item: Item): Item {
    this.left -= JSON.stringify(item).length;
    return item;
  }
}

/** The items of the first rows: at most `limit`, and no more once the room is full. */
export function firstOf<Row, Item>(
  rows: Iterable<Row>,
  toItem: (row: Row) => Item,
  { limit, room = new Room() }: { limit: number; room?: Room },
): { items: Item[]; hasMore: boolean } {
  const items: Item[] = [];
  for (const row of rows) {
    if (items.length === limit || room.isFull) return { items, hasMore: true };
    items.push(room.take(toItem(row)));
  }
  return { items, hasMore: false };
}

interface PageRequest {
  limit: number;
  next?: string;
}

/** One page of a list that is sorted by a number, falling unless it `rises`, which is also the cursor. */
export function loadPageOf<Row, Item>(
  rows: Row[],
  keyOf: (row: Row) => number,
  toItem: (row: Row) => Item,
  { limit, next }: PageRequest,
  rises = false,
): { items: Item[]; next?: string } {
  const sign = rises ? 1 : -1;
  const rest = rows
    .filter((row) => !next || sign * (keyOf(row) - Number(next)) > 0)
    .sort((a, b) => sign * (keyOf(a) - keyOf(b)));
  const { items, hasMore } = firstOf(rest, toItem, { limit });
  const last = hasMore ? rest[items.length - 1] : undefined;
  return { items, next: last && String(keyOf(last)) };
}

export const pageOf = <Item>(
  items: Item[],
  keyOf: (item: Item) => number,
  request: PageRequest,
  rises?: boolean,
) => loadPageOf(items, keyOf, (item) => item, request, rises);
