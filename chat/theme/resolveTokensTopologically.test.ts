/*
 * Runs the resolver on small hand-made tables, then on the two real colour schemes. The small
 * tables pin nesting, copying and the exact error texts; the real ones fail as soon as a token
 * points at nothing or ends at something other than a colour.
 */
import { resolveTokensTopologically } from './resolveTokensTopologically';
import { darkSemantics } from './tokens/darkSemantics';
import { lightSemantics } from './tokens/lightSemantics';

test('follows chains forwards and backwards, into records and lists, and leaves the table alone', () => {
  // Frozen, so that a write to the table would throw. The chain from a through b to zero ends at
  // 0, which must count as found although it is falsy.
  const table = Object.freeze({
    a: '$b',
    b: '$zero',
    zero: 0,
    empty: '',
    shadow: { color: '$empty', at: ['$a', 2] },
  });
  expect(resolveTokensTopologically(table)).toEqual({
    a: 0,
    b: 0,
    zero: 0,
    empty: '',
    shadow: { color: '', at: [0, 2] },
  });
});

// In the second row the walk starts at a, enters b, then a, then meets b again, so the message
// names b.
test.each([
  [{ a: '$a' }, 'Cycle detected while topo-evaluating "$a" (at "a")'],
  [{ a: '$b', b: '$a' }, 'Cycle detected while topo-evaluating "$b" (at "b")'],
  [{ a: '$b', b: undefined }, 'Unresolved reference: "$b" (missing "b")'],
  [{ a: '$' }, 'Unresolved reference: "$" (missing "")'],
])('%o fails', (table, message) => {
  expect(() => resolveTokensTopologically(table)).toThrow(new Error(message));
});

test.each([
  {
    table: lightSemantics,
    textPrimary: '#1a1b25',
    chatTextMentionUser: '#005fff',
    chatBgOutgoing: '#e3edff',
  },
  { table: darkSemantics, textPrimary: '#f8f8f8', chatTextMentionUser: '#a5c5ff', chatBgOutgoing: '#142f63' },
])('every token of the scheme with text in $textPrimary ends at a colour', ({ table, ...expected }) => {
  const resolved = resolveTokensTopologically(table);
  // Holds for both schemes, so they must list the same tokens in the same order.
  expect(Object.keys(resolved)).toEqual(Object.keys(lightSemantics));
  // Collects the values that are no colours, so that a failure prints them.
  expect(Object.values(resolved).filter((color) => !/^(#[\da-f]{6}|rgba\(.+\))$/.test(color))).toEqual([]);
  expect(resolved).toMatchObject({ ...expected, brand400: '#4586ff', textOnAccent: '#ffffff' });
});
