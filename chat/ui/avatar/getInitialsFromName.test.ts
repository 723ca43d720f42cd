/*
 * Checks that initials are whole visible signs, even where accents, flags or emoji take several
 * code points.
 */
import { getInitialsFromName } from './getInitialsFromName';

/**
 * One visible flag made of seven code points.
 */
const SCOTLAND = '🏴\u{E0067}\u{E0062}\u{E0073}\u{E0063}\u{E0074}\u{E007F}';

test.each([
  ['Anna Maria Berg', 2, 'AB'],
  ['Anna Maria Berg', 1, 'A'],
  ['  Anna  ', 2, 'A'],
  ['E\u0301mile 👩🏽‍🌾', 2, 'E\u0301👩🏽‍🌾'],
  ['🇸🇪 Farmor', 2, '🇸🇪F'],
  ['😀Ann 1️⃣st', 2, '😀1️⃣'],
  [`${SCOTLAND} Gran`, 1, SCOTLAND],
  [' ', 2, ''],
])('"%s" with a count of %d gives "%s"', (name, count, initials) => {
  expect(getInitialsFromName(name, count)).toBe(initials);
});
