/*
 * Pins both time formats at their edges: whole hours, days without hours, parts of a second and a
 * countdown that is already past.
 */
import { formatCountdown, formatRunningTime } from './times';

test.each([
  [0, '00:00'],
  [61, '01:01'],
  [3600, '1:00:00'],
  [36_061, '10:01:01'],
  [90_061, '1 1:01:01'],
  [86_405, '1 00:05'],
])('a running time of %i seconds reads %s', (seconds, text) => {
  expect(formatRunningTime(seconds)).toBe(text);
});

test.each([
  [125_999, '2:05'],
  [7_200_000, '120:00'],
  [-5000, '0:00'],
])('a countdown of %i milliseconds reads %s', (milliseconds, text) => {
  expect(formatCountdown(milliseconds)).toBe(text);
});
