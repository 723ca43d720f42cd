/*
 * Works out where a tile stands in each corner of its container, and which corner is nearest to a
 * point. The positions from the first function are what the second one compares.
 */
import type { Size } from '../shared/layout';

export enum FloatingViewAlignment {
  topLeft,
  topRight,
  bottomLeft,
  bottomRight,
}

interface Point {
  x: number;
  y: number;
}

/** Where the tile's top-left point lies when it stands in each corner. */
export type SnapAlignments = Record<FloatingViewAlignment, Point>;

export function getSnapAlignments({
  floatingViewDimensions: tile,
  rootContainerDimensions: container,
}: {
  floatingViewDimensions: Size;
  rootContainerDimensions: Size;
}): SnapAlignments {
  // The space left over. A tile of 100 by 100 in 300 by 500 gives 200 and 400.
  const [x, y] = [container.width - tile.width, container.height - tile.height];
  return {
    [FloatingViewAlignment.topLeft]: { x: 0, y: 0 },
    [FloatingViewAlignment.topRight]: { x, y: 0 },
    [FloatingViewAlignment.bottomLeft]: { x: 0, y },
    [FloatingViewAlignment.bottomRight]: { x, y },
  };
}

/** Of corners that are equally near, the first. */
export function getClosestSnapAlignment({
  position,
  snapAlignments,
}: {
  position: Point;
  snapAlignments: Partial<SnapAlignments>;
}): FloatingViewAlignment {
  'worklet';
  // Stays the answer only if no corner is nearer than the start value, as with an empty record.
  let closest = FloatingViewAlignment.topRight;
  let least = Number.MAX_VALUE;
  // Keys that are whole numbers come in ascending order, so the enum's order settles a tie. They
  // arrive as strings, hence `Number` below.
  for (const [key, { x, y }] of Object.entries(snapAlignments)) {
    // Squares are enough for comparing, without a root.
    const distance = (x - position.x) ** 2 + (y - position.y) ** 2;
    if (distance < least) {
      closest = Number(key);
      least = distance;
    }
  }
  return closest;
}
