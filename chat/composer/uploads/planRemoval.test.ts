/*
 * Checks the scroll target after removals from a row of eight cells, 800 wide, in a viewport of
 * 300.
 */
import { expect, test } from 'vitest';
import { planRemoval } from './planRemoval';

/**
 * With no width of its own, 'h' counts as the average, 800 / 8 = 100.
 */
const IDS = [...'abcdefgh'];
// The last cell was never laid out.
const widths = new Map(IDS.slice(0, -1).map((id) => [id, 100]));

// For 'g' at 450, the new end caps the target: 800 - 100 - 300 = 400.
test.each([
  ['at the end, the row goes back by the cell', 490, 'h', 100, 390],
  ['a cell after the offset moves nothing', 150, 'd', 100, 150],
  ['unless the offset would lie beyond the new end', 450, 'g', 100, 400],
  ['a cell before the offset takes its width along', 250, 'b', 100, 150],
  ['never below the start', 50, 'a', 100, 0],
  ['a row that now fits stands at its start', 500, 'abcdef', 600, 0],
])('%s', (_, offset, removed, removedWidth, target) => {
  const after = IDS.filter((id) => !removed.includes(id));
  const measures = { contentWidth: 800, offset, viewportWidth: 300, widths };
  expect(planRemoval(IDS, after, measures)).toEqual({ removedWidth, target });
});
