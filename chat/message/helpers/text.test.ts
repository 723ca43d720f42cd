/*
 * Checks the emoji test and the shortening of texts on characters made of several code points.
 */
import { expect, test } from 'vitest';
import { hasOnlyEmojis, truncateText } from './text';

test.each([
  ['😀', true],
  ['❤️ 👍🏽\n🎉', true],
  ['👨‍👩‍👧‍👦', true],
  ['🇳🇴🏴󠁧󠁢󠁳󠁣󠁴󠁿', true],
  ['1️⃣', true],
  ['12', false],
  ['#', false],
  ['ok 👍', false],
  ['👍!', false],
  [' ', false],
  ['', false],
])('%j is emojis only: %s', (text, expected) => {
  expect(hasOnlyEmojis(text)).toBe(expected);
});

// The second text has six characters, though its length is 7. With a limit of 5 and three dots,
// two characters remain, and the emoji stays whole.
test('a text is cut only beyond its limit, and never inside a character', () => {
  expect(truncateText('abcde', 5)).toBe('abcde');
  expect(truncateText('a😀cdef', 5)).toBe('a😀...');
});
