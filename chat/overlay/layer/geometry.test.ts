import { expect, test } from 'vitest';
import { fitAcross, getBounds, solvePlacement } from './geometry';

test('the bounds keep clear of the insets, and of 60 points where no bottom inset is known', () => {
  expect(getBounds(844, { bottom: 0, top: 0 })).toEqual({ maxY: 776, minY: 8 });
  expect(getBounds(844, { bottom: 34, top: 47 })).toEqual({ maxY: 802, minY: 55 });
});

const BOUNDS = { maxY: 700, minY: 50 };
const rect = (y: number, h: number) => ({ h, w: 200, x: 0, y });

test.each([
  ['fits where it is', 300, 40, { bottomY: 340, maxScroll: 0, messageY: 300 }],
  ['is half above the window', -20, 40, { bottomY: 150, maxScroll: 0, messageY: 110 }],
  ['is near the bottom', 680, 40, { bottomY: 500, maxScroll: 0, messageY: 460 }],
  ['just fills the room', 0, 390, { bottomY: 500, maxScroll: 0, messageY: 110 }],
  ['is too tall', -400, 1000, { bottomY: 500, maxScroll: 610, messageY: 110 }],
])('a message that %s', (_, y, h, expected) => {
  const placed = solvePlacement(BOUNDS, rect(y, h), rect(y - 60, 60), rect(y + h, 200));
  const { bottomShiftY, maxScroll, messageShiftY } = placed;
  expect({ bottomY: y + h + bottomShiftY, maxScroll, messageY: y + messageShiftY }).toEqual(expected);
});

test('a message is brought into the window also when it has no reaction picker', () => {
  expect(solvePlacement(BOUNDS, rect(680, 40), undefined, rect(720, 200)).messageShiftY).toBe(-220);
});

test.each([
  [400, 400],
  [290, 308],
  [800, 682],
])('an item wanted at %i stands at %i in a column that begins at 300', (x, expected) => {
  expect(fitAcross(x, 250, { h: 800, w: 640, x: 300, y: 0 })).toBe(expected);
});
