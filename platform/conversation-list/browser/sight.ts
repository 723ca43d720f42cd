import type { ViewabilityConfig } from 'react-native';
import { indicesOf, type RowLayout } from './RowLayout';

/** What the screen shows of the rows, in their own positions. */
export interface Sight {
  rows: RowLayout;
  bottom: number;
  height: number;
}

/** A slow device draws rows more slowly than a fling begins, and lives off these until the fling has slowed. */
const SCREENS_AHEAD = 4;
const SCREENS_BEHIND = 0.5;
/** Rows may stand this far beyond where they are due, so that they come in batches and wavering mounts none twice. */
const SCREENS_OF_GRACE = 0.5;
/** A frame that brings new rows has a fixed cost of about one row; many more at once would show as a hitch. */
const ROWS_PER_DRAW = 4;

export const rowsOnScreen = ({ bottom, height, rows }: Sight) =>
  indicesOf(rows.between(bottom, bottom + height));

function reach({ bottom, height, rows }: Sight, isGoingUp: boolean, extra = 0) {
  const [below, above] = isGoingUp ? [SCREENS_BEHIND, SCREENS_AHEAD] : [SCREENS_AHEAD, SCREENS_BEHIND];
  return rows.between(bottom - (below + extra) * height, bottom + (1 + above + extra) * height);
}

/** The next few rows around the screen that are not drawn yet, those in the reader's way first. */
export function rowsToPrepare(sight: Sight, isGoingUp: boolean, isDrawn: (index: number) => boolean) {
  const screen = sight.rows.between(sight.bottom, sight.bottom + sight.height);
  const due = reach(sight, isGoingUp);
  const { first, last } = rowsWorthKeeping(sight, isGoingUp);
  const above = indicesOf({ first: screen.last + 1, last });
  const below = indicesOf({ first, last: screen.first - 1 }).reverse();
  const sides = (isGoingUp ? [above, below] : [below, above]).map((side) =>
    side.filter((index) => !isDrawn(index)),
  );
  const side = sides.find(([nearest = -1]) => nearest >= due.first && nearest <= due.last);
  return side?.slice(0, ROWS_PER_DRAW) ?? [];
}

export const rowsWorthKeeping = (sight: Sight, isGoingUp: boolean) =>
  reach(sight, isGoingUp, SCREENS_OF_GRACE);

export interface Anchor {
  key: string;
  start: number;
}

/**
 * The rows by which the reading position can be found again, best first: those that the reader has really
 * seen, from the middle of the screen outwards. Rows below `minIndex` come last.
 */
export function anchorsOf(sight: Sight, minIndex: number, wasDrawn: (key: string) => boolean): Anchor[] {
  const { bottom, height, rows } = sight;
  const middle = bottom + height / 2;
  const unfitness = (index: number) => {
    const distance = Math.max(0, rows.startOf(index) - middle, middle - rows.startOf(index + 1));
    return distance + (wasDrawn(rows.keyAt(index)) ? 0 : 2 * height) + (index < minIndex ? height : 0);
  };
  return rowsOnScreen(sight)
    .sort((one, other) => unfitness(one) - unfitness(other))
    .map((index) => ({ key: rows.keyAt(index), start: rows.startOf(index) }));
}

/** How far the best anchor that is still there has moved. */
export function shiftOf(anchors: Anchor[], rows: RowLayout): number | undefined {
  for (const { key, start } of anchors) {
    const index = rows.indexOf(key);
    if (index !== undefined) return rows.startOf(index) - start;
  }
  return undefined;
}

/** A row counts when it shows whole, or enough of it by the given rule. */
export function viewableRows(sight: Sight, config: ViewabilityConfig = {}): number[] {
  const { bottom, height, rows } = sight;
  const { itemVisiblePercentThreshold = 0, viewAreaCoveragePercentThreshold: ofScreen } = config;
  return rowsOnScreen(sight).filter((index) => {
    const [start, end] = [rows.startOf(index), rows.startOf(index + 1)];
    if (start >= bottom && end <= bottom + height) return true;
    const shown = Math.min(end, bottom + height) - Math.max(start, bottom);
    const needed = ofScreen === undefined ? itemVisiblePercentThreshold * (end - start) : ofScreen * height;
    return shown > 0 && shown * 100 >= needed;
  });
}
