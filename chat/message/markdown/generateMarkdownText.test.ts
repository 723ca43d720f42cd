/*
 * Compares the whole markdown for each typed text, from missing input to links, escapes and code.
 */
import { generateMarkdownText } from './generateMarkdownText';

/**
 * 250 characters, over the limit of 200 for a label: 197 are kept and "..." fills it up, while the
 * address stays whole.
 */
const long = `https://example.com/${'a'.repeat(230)}`;

test.each([
  [undefined, undefined],
  ['', undefined],
  [' \uFFFC\n', ''],
  ['see a.com and a.com/b', 'see [a.com](http://a.com) and [a.com/b](http://a.com/b)'],
  [long, `[${long.slice(0, 197)}...](${long})`],
  ['@example.com', '@example.com'],
  ['@https://example.com', '@https://example.com'],
  ["https://a.com/it's", "[https://a.com/it\\'s](https://a.com/it\\'s)"],
  ['[the menu](a.com/menu)', '[the menu](http://a.com/menu)'],
  [`it's <"b"> \`it's a.com\``, `it\\'s \\<\\"b\\"> \`it's a.com\``],
  ['a\n    b\n c', 'a\nb\n c'],
  ["```a```\n```\n    it's\n```", "```a```\n\n```\n    it's\n\n```"],
])('%j becomes %j', (text, markdown) => {
  expect(generateMarkdownText(text)).toBe(markdown);
});
