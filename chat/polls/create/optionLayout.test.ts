/*
 * Checks the layout arithmetic of the option rows on three rows of heights 50, 60 and 40:
 * stacking, finding a drag's target slot, and taking in late measurements. Expected values are the
 * tops of a, b and c, then the total height.
 */
import {
  findTargetIndex,
  NO_POSITIONS,
  type OptionPositions,
  reorderInverseIndexCache,
  startingTop,
  withHeight,
  withOrder,
} from './optionLayout';

const IDS = ['a', 'b', 'c'];

const measured = (gap = 8) =>
  [50, 60, 40].reduce(
    (sofar, height, at) => withHeight(sofar, { height, id: IDS[at]! }, IDS, gap),
    NO_POSITIONS,
  );

const topsOf = ({ positionCache, totalHeight }: OptionPositions) => [
  ...IDS.map((id) => positionCache[id]?.updatedTop),
  totalHeight,
];

// With a gap of 8, b starts at 50 + 8 = 58 and c at 58 + 60 + 8 = 126, ending at 166.
test('rows stand one gap apart, and close up when one goes', () => {
  expect(topsOf(measured())).toEqual([0, 58, 126, 166]);
  expect(topsOf(measured(0))).toEqual([0, 50, 110, 150]);
  expect(topsOf(withOrder(measured(), ['c', 'b'], 8))).toEqual([undefined, 48, 0, 108]);
  expect(startingTop(measured(), 'new', 2, 8)).toBe(126);
});

// Row b's middle is 58 + 30 = 88. A top of 38 puts the bottom of a exactly there, which does not
// pass yet.
test.each([
  ['down to a neighbour’s middle', 0, 38, 1, 0],
  ['down past it', 0, 60, 1, 1],
  ['down past two at once', 0, 116, 1, 2],
  ['not at all', 0, 60, 0, 0],
  ['up past one', 2, 87, -1, 1],
  ['up past all', 2, -5, -1, 0],
])('a row dragged %s', (_, from, top, direction, target) => {
  const { inverseIndexCache, positionCache } = measured();
  expect(findTargetIndex(inverseIndexCache, positionCache, from, top, top + 50, direction)).toBe(target);
});

test('a height that comes during a drag keeps the order on screen, and one that tells nothing is dropped', () => {
  // The order becomes b, a, c; with b at 61, a moves to 61 + 8 = 69.
  const order = reorderInverseIndexCache(measured().inverseIndexCache, 'a', 1);
  const dragged = withOrder(measured(), Object.values(order), 8);
  expect(topsOf(withHeight(dragged, { height: 61, id: 'b' }, IDS, 8))).toEqual([69, 0, 127, 167]);
  for (const report of [
    { height: 60.5, id: 'b' },
    { height: 0, id: 'b' },
    { height: Number.NaN, id: 'b' },
    { height: 70, id: 'removed' },
  ]) {
    expect(withHeight(dragged, report, IDS, 8)).toBe(dragged);
  }
});
