/*
 * Works out how many columns a grid of tiles gets and how large each tile is. Both steps count
 * rows through getVisibleRows, so the size fits the columns that were chosen.
 */
import { clamp } from '../../../common';

export const DEFAULT_NUMBER_OF_COLUMNS = 2;
const MOST_COLUMNS = 4;
const MOST_VISIBLE_ROWS = 3;

interface Grid {
  containerHeight: number;
  containerWidth: number;
  participantsLength: number;
}

/** The rows that share the container's height. Further ones scroll. */
export const getVisibleRows = (participantsLength: number, numberOfColumns: number) =>
  clamp(Math.ceil(participantsLength / numberOfColumns), 1, MOST_VISIBLE_ROWS);

/** The count that makes the shorter side of a cell longest; of two that are as good, the smaller. */
export function getAutoNumberOfColumns({
  containerHeight,
  containerWidth,
  evenGridColumns = false,
  participantsLength,
}: Grid & { evenGridColumns?: boolean }) {
  const most = Math.min(MOST_COLUMNS, participantsLength);
  // Stands when the loop finds nothing better, as with a single tile or a container not yet
  // measured.
  let best = { columns: DEFAULT_NUMBER_OF_COLUMNS, side: 0 };
  for (let columns = DEFAULT_NUMBER_OF_COLUMNS; columns <= most; columns += evenGridColumns ? 2 : 1) {
    const side = Math.min(
      containerWidth / columns,
      containerHeight / getVisibleRows(participantsLength, columns),
    );
    // Strictly greater, so a tie keeps fewer columns. For 6 tiles in 900 × 300 the sides are 100,
    // 150 and 150 for 2, 3 and 4 columns, and 3 wins.
    if (side > best.side) best = { columns, side };
  }
  return best.columns;
}

export function calculateParticipantViewSize({
  containerHeight,
  containerWidth,
  horizontal,
  horizontalMargin,
  margin,
  numberOfColumns,
  participantsLength,
}: Grid & { horizontal?: boolean; horizontalMargin: number; margin: number; numberOfColumns: number }) {
  const rows = horizontal ? 1 : getVisibleRows(participantsLength, numberOfColumns);
  // An unmeasured container gives negative sizes, such as 0 / 2 - 2 * 4 = -8, so callers have to
  // clamp them.
  return {
    itemHeight: containerHeight / rows - 2 * margin,
    itemWidth: containerWidth / numberOfColumns - 2 * (horizontal ? horizontalMargin : margin),
  };
}
