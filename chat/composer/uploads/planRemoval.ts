export interface RowMeasures {
  /** Without the spacer. */
  contentWidth: number;
  offset: number;
  viewportWidth: number;
  /** By local id, each with its separator. */
  widths: Map<string, number>;
}

const END_TOLERANCE = 16;

/** How much narrower the row gets, and the offset at which the cells that stay seem not to have moved. */
export function planRemoval(before: string[], after: string[], measures: RowMeasures) {
  const { contentWidth, offset, viewportWidth, widths } = measures;
  let start = 0;
  let removedWidth = 0;
  let removedBefore = 0;
  for (const id of before) {
    const width = widths.get(id) ?? contentWidth / before.length;
    if (!after.includes(id)) {
      removedWidth += width;
      if (start <= offset) removedBefore += width;
    }
    start += width;
  }
  const isAtEnd = contentWidth - viewportWidth - offset <= END_TOLERANCE;
  const corrected = offset - (isAtEnd ? removedWidth : removedBefore);
  return {
    removedWidth,
    target: Math.max(0, Math.min(corrected, contentWidth - removedWidth - viewportWidth)),
  };
}
