/*
 * Checks the choice of columns and the resulting tile size against the same containers.
 */
import { calculateParticipantViewSize, getAutoNumberOfColumns } from './gridSizing';

const MARGINS = { horizontalMargin: 8, margin: 4 };

// In the third row, two columns give cells of 200 × 266.67 and three give a side of only 133.33,
// so two win; less 4 on each side that is 192 × 258.67. In the last row no side exceeds 0, so the
// default of 2 stays and the width becomes -8.
test.each([
  [400, 800, 1, false, 2, 192, 792],
  [400, 800, 3, false, 2, 192, 392],
  [400, 800, 12, false, 2, 192, 258.67],
  [800, 400, 5, false, 3, 258.67, 192],
  [800, 400, 5, true, 4, 192, 192],
  [900, 300, 6, false, 3, 292, 142],
  [900, 300, 6, true, 4, 217, 142],
  [2000, 300, 8, false, 4, 492, 142],
  [0, 800, 5, false, 2, -8, 258.67],
])(
  '%i × %i holds %i tiles (even: %s) in %i columns of %d × %d',
  (containerWidth, containerHeight, participantsLength, evenGridColumns, columns, width, height) => {
    const grid = { containerHeight, containerWidth, participantsLength };
    expect(getAutoNumberOfColumns({ ...grid, evenGridColumns })).toBe(columns);
    expect(calculateParticipantViewSize({ ...grid, ...MARGINS, numberOfColumns: columns })).toEqual({
      itemHeight: expect.closeTo(height),
      itemWidth: expect.closeTo(width),
    });
  },
);

// The width is 400 / 2 - 2 * 8 = 184 and the height 200 - 2 * 4 = 192; the five tiles do not add
// rows.
test('a sideways strip gives its tiles the whole height', () => {
  const strip = { containerHeight: 200, containerWidth: 400, horizontal: true, participantsLength: 5 };
  expect(calculateParticipantViewSize({ ...strip, ...MARGINS, numberOfColumns: 2 })).toEqual({
    itemHeight: 192,
    itemWidth: 184,
  });
});
