/*
 * Checks the sheet's arithmetic without rendering anything: the panel's height, its snap points
 * with their translations, and where a released drag goes. Many rows sit in pairs on either side
 * of a limit.
 */
import {
  getBottomSheetBaseHeight,
  getBottomSheetMaxHeight,
  getBottomSheetSnapPoints,
  getBottomSheetSnapPointTranslateY,
  getReleaseTarget,
} from './geometry';

// 800 - 24 - 16 - 16 = 744. In landscape 400 - 16 = 384 is cut to nine tenths, 345.6, and rounded.
test.each([
  [800, { top: 24, bottom: 16 }, false, 744],
  [400, { top: 0, bottom: 0 }, true, 346],
  [30, { top: 24, bottom: 16 }, false, 0],
])('a window of %d with insets %o (landscape: %s) has a panel of %d', (height, insets, isLandscape, max) => {
  expect(getBottomSheetMaxHeight({ height, insets, isLandscape })).toBe(max);
});

test.each([
  [{ enableDynamicSizing: false, contentHeight: 100, height: 400 }, [400, 744], 344],
  [{ enableDynamicSizing: true, height: 424 }, [424, 744], 320],
  [{ enableDynamicSizing: true, contentHeight: 204, height: 424 }, [224, 744], 520],
  [{ enableDynamicSizing: true, contentHeight: 500, height: 424 }, [424, 744], 320],
  [{ enableDynamicSizing: true, contentHeight: -5, height: 424 }, [20, 744], 724],
  [{ enableDynamicSizing: false, height: 900 }, [744], 0],
])('%o rests at %o', (sheet, snapPoints, baseY) => {
  const heights = { baseHeight: getBottomSheetBaseHeight({ ...sheet, maxHeight: 744 }), maxHeight: 744 };
  expect(getBottomSheetSnapPoints(heights)).toEqual(snapPoints);
  // Indexes outside the range count as the nearest snap point.
  const translations = [-1, 0, 1, 2].map((snapIndex) =>
    getBottomSheetSnapPointTranslateY({ ...heights, snapIndex }),
  );
  expect(translations).toEqual([baseY, baseY, 0, 0]);
});

// A base of 400 rests at 344, so 172 is half-way. From there it closes beyond 344 + 372 = 716.
// From the top, 0.2 s of speed is added: 700 + 20 stays under the limit of 728, 710 + 20 does not.
test.each([
  [400, 0, 171, 0, 1],
  [400, 0, 172, 0, 0],
  [400, 0, 344, 500, 0],
  [400, 0, 344, 501, 'close'],
  [400, 0, 700, -801, 1],
  [400, 0, 717, -801, 'close'],
  [400, 1, 20, 120, 1],
  [400, 1, 20, 130, 0],
  [400, 1, 20, 2100, 0],
  [400, 1, 20, 2300, 'close'],
  [400, 1, 700, 100, 0],
  [400, 1, 710, 100, 'close'],
  [744, 0, 300, -900, 0],
  [744, 0, 373, 0, 'close'],
])(
  'a base of %d, dragged from snap %d to %d and let go at speed %d, goes to %s',
  (baseHeight, snapIndex, translateY, velocity, target) => {
    expect(getReleaseTarget({ baseHeight, maxHeight: 744, snapIndex, translateY, velocity })).toBe(target);
  },
);
