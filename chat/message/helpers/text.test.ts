import { expect, test } from 'vitest';
import { hasOnlyEmojis, parseLinksFromText, truncateText } from './text';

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

test('links are found as written and given a scheme', () => {
  expect(parseLinksFromText('See example.org/a, or write to ann@example.org.')).toEqual([
    { index: 4, raw: 'example.org/a', url: 'http://example.org/a' },
    { index: 31, raw: 'ann@example.org', url: 'mailto:ann@example.org' },
  ]);
});

test('a text is cut only beyond its limit, and never inside a character', () => {
  expect(truncateText('abcde', 5)).toBe('abcde');
  expect(truncateText('a😀cdef', 5)).toBe('a😀...');
});
