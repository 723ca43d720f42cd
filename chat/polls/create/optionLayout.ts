export interface RowPosition {
  updatedHeight: number;
  updatedIndex: number;
  updatedTop: number;
}

/** The option's id for each slot, from the top. */
export type RowOrder = Record<number, string>;

type PositionCache = Record<string, RowPosition>;

/** Where the option rows stand. Both threads share it, and each replaces it whole. */
export interface OptionPositions {
  inverseIndexCache: RowOrder;
  positionCache: PositionCache;
  totalHeight: number;
}

export const NO_POSITIONS: OptionPositions = { inverseIndexCache: {}, positionCache: {}, totalHeight: 0 };

export function recalculatePositionCache(order: RowOrder, cache: PositionCache, gap: number) {
  'worklet';
  const positionCache = { ...cache };
  let bottom: number | undefined;
  for (const [slot, id] of Object.entries(order)) {
    const updatedHeight = cache[id]?.updatedHeight ?? 0;
    const updatedTop = bottom === undefined ? 0 : bottom + gap;
    positionCache[id] = { updatedHeight, updatedIndex: Number(slot), updatedTop };
    bottom = updatedTop + updatedHeight;
  }
  return { positionCache, totalHeight: bottom ?? 0 };
}

/** The slot that a dragged row has reached: it passes a neighbour when its leading edge passes that one's middle. */
export function findTargetIndex(
  order: RowOrder,
  cache: PositionCache,
  currentIndex: number,
  draggedTop: number,
  draggedBottom: number,
  direction: number,
): number {
  'worklet';
  const step = Math.sign(direction);
  let target = currentIndex;
  while (step !== 0) {
    const neighbour = cache[order[target + step] ?? ''];
    if (!neighbour) break;
    const middle = neighbour.updatedTop + neighbour.updatedHeight / 2;
    if (step > 0 ? draggedBottom <= middle : draggedTop >= middle) break;
    target += step;
  }
  return target;
}

export function reorderInverseIndexCache(order: RowOrder, draggedId: string, targetIndex: number): RowOrder {
  'worklet';
  const ids = Object.values(order).filter((id) => id !== draggedId);
  ids.splice(Math.max(0, targetIndex), 0, draggedId);
  return { ...ids };
}

/** Exactly these rows in this order, each as high as it was last measured. */
export function withOrder({ positionCache }: OptionPositions, ids: string[], gap: number): OptionPositions {
  const inverseIndexCache: RowOrder = { ...ids };
  const kept = Object.fromEntries(Object.entries(positionCache).filter(([id]) => ids.includes(id)));
  return { inverseIndexCache, ...recalculatePositionCache(inverseIndexCache, kept, gap) };
}

/** The order on screen wins over that of `ids`, which knows nothing of a drag until it has ended. */
export function inShownOrder(order: RowOrder, ids: string[]): string[] {
  return [...new Set([...Object.values(order).filter((id) => ids.includes(id)), ...ids])];
}

/** Gives `positions` itself for a report that tells nothing new. */
export function withHeight(
  positions: OptionPositions,
  { height, id }: { height: number; id: string },
  ids: string[],
  gap: number,
): OptionPositions {
  const known = positions.positionCache[id];
  const isNews =
    Number.isFinite(height) && height > 0 && !(known && Math.abs(known.updatedHeight - height) < 1);
  if (!isNews || !ids.includes(id)) return positions;
  const positionCache = {
    ...positions.positionCache,
    [id]: { updatedHeight: height, updatedIndex: 0, updatedTop: 0 },
  };
  return withOrder({ ...positions, positionCache }, inShownOrder(positions.inverseIndexCache, ids), gap);
}

/** Where a row first shows. One that has no place yet stands below the rows before it. */
export function startingTop(
  { positionCache }: OptionPositions,
  id: string,
  index: number,
  gap: number,
): number {
  const above = Object.values(positionCache).filter(({ updatedIndex }) => updatedIndex < index);
  return positionCache[id]?.updatedTop ?? above.reduce((top, row) => top + row.updatedHeight + gap, 0);
}
