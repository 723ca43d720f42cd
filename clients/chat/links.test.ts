import { parseLinksFromText } from './links';

test('links are found as written and given a scheme', () => {
  expect(parseLinksFromText('See example.org/a, or write to ann@example.org.')).toEqual([
    { index: 4, raw: 'example.org/a', url: 'http://example.org/a' },
    { index: 31, raw: 'ann@example.org', url: 'mailto:ann@example.org' },
  ]);
});

test.each([
  ['All is well.So come along', []],
  ['Alles gut.Es regnet', []],
  ['www.Example.Com and https://Example.Es', ['www.Example.Com', 'https://Example.Es']],
  ['ftp://example.org', []],
])('in %j stand %j', (text, links) => {
  expect(parseLinksFromText(text).map(({ raw }) => raw)).toEqual(links);
});
