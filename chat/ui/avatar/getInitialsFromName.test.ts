import { getInitialsFromName } from './getInitialsFromName';

test.each([
  ['Anna Maria Berg', 2, 'AB'],
  ['Anna Maria Berg', 1, 'A'],
  ['  Anna  ', 2, 'A'],
  ['E\u0301mile 👩🏽‍🌾', 2, 'E\u0301👩🏽‍🌾'],
  ['🇸🇪 Farmor', 2, '🇸🇪F'],
  [' ', 2, ''],
])('"%s" with a count of %d gives "%s"', (name, count, initials) => {
  expect(getInitialsFromName(name, count)).toBe(initials);
});
