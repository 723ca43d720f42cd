/*
 * Checks the parser through short notations of its result instead of whole node trees. `outline`
 * shows the structure, `wordsOf` the drawn text, and `depthOf` and `countBlocks` the cost of
 * drawing. Fixed samples pin down what is markup and what stays as typed, random texts check that
 * no words get lost, and repeated fragments check speed and size at full length. The last tests
 * cover the memory for parsed texts and the rules of an app.
 */
import { seededRandom } from '../../../testing/seededRandom';
import { parseMessageText } from './parseMessageText';
import type { MarkdownNode } from './types';

const MAX_LENGTH = 5000;
/**
 * Chosen to collide: "Ann" begins "Ann-Marie", so the longer name has to be tried first, and the
 * last name holds marks that must not be read as markup.
 */
const NAMES = ['Ann', 'Ann-Marie', "O'Neil", '*Star* [x]'];

/**
 * Gives one sequence of nodes for each place that holds any: the content, each list item, each
 * header cell, then the cells row by row. String content gives none, and a null item gives an
 * empty sequence, which keeps the later items at their index.
 */
const childrenOf = ({ cells = [], content, header = [], items = [] }: MarkdownNode) =>
  [Array.isArray(content) ? [content] : [], items, header, ...cells].flat().map((nodes) => nodes ?? []);

/** The nodes in a short notation: type(child¦child). */
function outline(nodes: MarkdownNode[]): string {
  const parts = nodes.map((node) => {
    if (node.type === 'text') return node.content;
    const inside = typeof node.content === 'string' ? node.content : childrenOf(node).map(outline).join('¦');
    const name = node.type === 'paragraph' ? 'p' : node.type;
    // A heading shows its level and a numbered list its start, so `list3(a¦b)` is a list of two
    // items that begins at 3. A bulleted list shows no number.
    return `${name}${node.level ?? node.start ?? ''}${node.target ? `<${node.target}>` : ''}(${inside})`;
  });
  return parts.join('');
}

/** All that the nodes draw as text, the numbers of a list included. */
function wordsOf(nodes: MarkdownNode[]): string {
  const parts = nodes.map((node) => {
    if (typeof node.content === 'string') return node.content;
    // The numbers of a list stand in no text node, so they are worked out again: with a start of
    // 3, the item at index 1 gives "4.".
    const numberAt = (index: number) => (node.start === undefined ? '' : `${node.start + index}.`);
    return childrenOf(node).map((child, index) => numberAt(index) + wordsOf(child));
  });
  return parts.flat().join('');
}

/**
 * An empty sequence has depth 0 and a lone text node 1, so a paragraph of plain text has 2.
 */
const depthOf = (nodes: MarkdownNode[]): number =>
  nodes.reduce((most, node) => Math.max(most, 1 + depthOf(childrenOf(node).flat())), 0);

/**
 * Counts the sequences inside nodes, leaving out the types that are filtered away: a paragraph of
 * plain text gives 1, and a list of two plain items gives 2.
 */
const countBlocks = (nodes: MarkdownNode[]): number =>
  nodes
    .filter(({ type }) => !['inlineCode', 'link', 'mentions', 'text'].includes(type))
    .flatMap(childrenOf)
    .reduce((sum, child) => sum + 1 + countBlocks(child), 0);

// Some rows show limits as well as forms. In `3. a`, `4. b`, `9. c` the 9 does not follow 4, so a
// new list starts there. In the table, a row with three cells adds an empty header cell, while the
// row with one cell stays short.
test.each([
  ['**a** *b* _c_ __d__ ~~e~~ `f`', 'p(strong(a) em(b) em(c) u(d) del(e) inlineCode(f))'],
  ['***a*** **b _c_**!', 'p(strong(em(a)) strong(b em(c))!)'],
  ['**重要**：「*明天*」', 'p(strong(重要)：「em(明天)」)'],
  ['*مهم*، (**हाँ**)।', 'p(em(مهم)، (strong(हाँ))।)'],
  ['*yes*/*no*, **Mon**-*Tue*-*Fri*', 'p(em(yes)/em(no), strong(Mon)-em(Tue)-em(Fri))'],
  ['Room (**5**), (~~€9~~), (*B*)', 'p(Room (strong(5)), (del(€9)), (em(B)))'],
  ['✨*Happy* *birthday*❤️', 'p(✨em(Happy) em(birthday)❤️)'],
  ['**Mo/** *and/or/*', 'p(strong(Mo/) *and/or/*)'],
  ['one\ntwo\n\n\nthree', 'p(one\ntwo)p(three)'],
  ['## C#\nnotes', 'heading2(C#)p(notes)'],
  ['> a\n>\n> > b\nc', 'blockQuote(p(a)blockQuote(p(b)))p(c)'],
  ['- a\n - b\n - c\n* d\nmore', 'list(alist(b¦c)¦d\nmore)'],
  ['3. a\n4. b\n9. c\n- d', 'list3(a¦b)list9(c)list(d)'],
  ['a | b\n-|-\n1 | `x|y` | 3\n| 4 |', 'table(a¦b¦¦1¦inlineCode(x|y)¦3¦4)'],
  ['```\n  a\n\n  b\n```after', 'codeBlock(  a\n\n  b)p(after)'],
  ['look ```first\nsecond```', 'p(look)codeBlock(first\nsecond)'],
  ['`https://a.com` ```\\*x*```', 'p(inlineCode(https://a.com) inlineCode(\\*x*))'],
  ['_see a.com/x_y_z ok_', 'p(em(see link<http://a.com/x_y_z>(a.com/x_y_z) ok))'],
  ['https://a.com/x_(y)?z=[1]', 'p(link<https://a.com/x_(y)?z=[1]>(https://a.com/x_(y)?z=[1]))'],
  ['![a.org](https://b.com)', 'p(!link<https://b.com>(a.org))'],
  ['[1]: https://a.com', 'p([1]: link<https://a.com>(https://a.com))'],
  ['[**bold** "one"](https://a.com)', 'p(link<https://a.com>(strong(bold) "one"))'],
  ['[call](tel:+4930123) [write](sms:0151)', 'p(link<tel:+4930123>(call) link<sms:0151>(write))'],
  ['[call](tel:0151)', 'p(link<tel:0151>(call))'],
  ['ftp://a.com/x [b](ftp://a.com) [c](tel:me)', 'p(ftp://a.com/x [b](ftp://a.com) [c](tel:me))'],
  ['rose@example.com', 'p(link<mailto:rose@example.com>(rose@example.com))'],
  ["@Ann-Marie@Anna @O'Neil's @ann", "p(mentions(@Ann-Marie)mentions(@Ann)a mentions(@O'Neil)'s @ann)"],
  ['**hi @*Star* [x]**', 'p(strong(hi mentions(@*Star* [x])))'],
])('%j is read as %j', (text, expected) => {
  expect(outline(parseMessageText(text, NAMES))).toBe(expected);
});

test.each([
  '¯\\_(ツ)_/¯',
  "C:\\Users\\*.* and \\'",
  '2*3*4 = 24, (a+b)*c*(d)',
  'file_name_here',
  'src/__tests__/a.ts /*comment*/ src/**/*.ts lib/**/*.ts -*- hi -*-',
  '*.ts and src/*, **/a/**',
  '-_- so tired -_- *_* _._',
  '☆*:.｡.o(≧▽≦)o.｡.:*☆',
  '(*o*) (*´ω｀*) (*^▽^*) （*≧∀≦*） (*ˊᗜˋ*)ﾉ',
  'f*** this s***, 5* hotel',
  '#1 fan #family',
  '>:( >5 people',
  '+ cheap\n- far',
  '007. Bond',
  '***',
  'Title\n===',
  '<3 <b>"x"</b> &amp; <a:/b>',
  'seats[2](left) [a][b] [x]: y',
  '[tap](javascript:alert(1))',
  'a ` b',
  '``` never closed',
  '```\n\n```',
])('%j is drawn as it was typed', (text) => {
  // The replacement touches the last sample alone, whose empty fence comes out with one more line
  // break than was typed. The others have to come back exactly, in a single paragraph.
  expect(outline(parseMessageText(text))).toBe(`p(${text.replace('\n\n```', '\n\n\n```')})`);
});

describe('random texts', () => {
  const PIECES = [
    ...'*_~`\\[]()<>"\'|#-+.!@:\t\r\f \n\n',
    ...[
      '**',
      '~~',
      '```',
      '\n\n',
      '\n- ',
      '\n - ',
      '\n> ',
      '\n1. ',
      '\n2. ',
      '\n# ',
      '\n-|-\n',
      ' ',
      ' ',
      ' ',
    ],
    ...['word', 'é', '7', '😀', ' a.com', ' https://b.org/c_d', '@Ann', "@O'Neil"],
  ];

  const { below, pick } = seededRandom(7);
  const randomText = () => Array.from({ length: 1 + below(30) }, () => pick(PIECES)).join('');
  // Built once, so both tests below go through the same texts.
  const corpus = Array.from({ length: 5000 }, randomText);

  // Applied to both sides, because a mark may be either used up or drawn. Digits, dots, brackets
  // and backslashes are kept, so losing one of those counts as a loss.
  const withoutMarks = (text: string) => text.replace(/[\s*_~`|#>:-]/g, '');
  // The target of a written link is not drawn, so such a text would seem to have lost words.
  const hasWrittenLink = (text: string) => /\]\(\S*\.\S*\)/.test(text);

  test('lose nothing but marks and white space, and gain nothing', () => {
    const isAltered = (text: string) =>
      withoutMarks(wordsOf(parseMessageText(text, NAMES))) !== withoutMarks(text);
    // The slice keeps a failure readable, with three texts at most.
    expect(corpus.filter((text) => !hasWrittenLink(text) && isAltered(text)).slice(0, 3)).toEqual([]);
  });

  test('are read alike with and without the short cut for plain text', () => {
    // Empty, yet not the object that `parseMessageText` uses by default, so the short cut is
    // skipped. It is made once because parsers are kept by the identity of the rules, and a new
    // object for each text would build a new parser each time.
    const noRules = {};
    const differs = (text: string) =>
      outline(parseMessageText(text)) !== outline(parseMessageText(text, [], noRules));
    expect(corpus.filter(differs).slice(0, 3)).toEqual([]);
  });
});

/**
 * The pieces are split at "¦" since "|" is itself one of the marks to be tried.
 */
const HOSTILE_PIECES = [
  '*¦*a ¦**a ¦_a ¦~~a ¦*a* ¦*_~¦`¦`a` ¦```¦```\na¦\\¦ ¦\t¦\n ¦[¦[a](¦[a]((',
  '> ¦>¦> a\n¦> a\n\n¦- ¦- a\n¦-\t- a\n\t¦1. a\n¦# a\n¦a\n\n¦|¦|\n¦a|b\n-|-\n\n',
  'a.¦a.co ¦a@¦a-¦http://¦http://a.b/(¦@Ann¦mailto:¦.¦x:¦\u0301',
].flatMap((line) => line.split('¦'));

/** A slow pattern is slow every time, a busy machine only now and then: one quick try is enough. */
function parsesWithin(limitMs: number, text: string) {
  // Each try ends in another letter, which makes a text not yet remembered. Otherwise the clock
  // would measure a lookup in the map. `some` stops at the first try that is quick enough.
  return [...'vwxyz'].some((unseenEnd) => {
    const started = performance.now();
    parseMessageText(text + unseenEnd, NAMES);
    return performance.now() - started < limitMs;
  });
}

test.each(HOSTILE_PIECES)('%j repeated to the longest message stays quick, shallow and light', (piece) => {
  // The starts put the repeated piece inside something already open: emphasis, a table, an address
  // or a fence.
  for (const start of ['', 'a *', 'a|b\n-|-\n', 'http://a.com/', '```\n']) {
    // The padding stops at 4999 characters, even in the middle of a piece, and the "z" makes 5000.
    const text = `${start.padEnd(MAX_LENGTH - 1, piece)}z`;
    const nodes = parseMessageText(text, NAMES);
    expect(parsesWithin(250, text)).toBe(true);
    expect(depthOf(nodes)).toBeLessThan(16);
    // A text has a budget of 300 for markup, and the limit leaves some room above that.
    expect(countBlocks(nodes)).toBeLessThan(400);
  }
});

test('a text is parsed once', () => {
  // `toBe` compares identity, so an equal but newly parsed array would fail. The asterisks matter
  // too: plain text takes the short cut, which makes a new array on each call.
  expect(parseMessageText('**again**')).toBe(parseMessageText('**again**'));
});

test('the image and reference rules are off, and an app may draw or switch them on', () => {
  const text = '![cat](https://a.com/c.png) [x][1]';
  // With an `output` alone, these rules still have the kit's `match`, so the text is read as if no
  // rule had been given.
  const drawnOnly = { image: { output: () => null }, reflink: { output: () => null } };
  expect(outline(parseMessageText(text, [], drawnOnly))).toBe('p(!link<https://a.com/c.png>(cat) [x][1])');
  // Only `match` is given here; `order` and `parse` come from the kit's rule of the same name.
  const image = { match: (source: string) => /^!\[(.*?)\]\((.*?)\)/.exec(source) };
  expect(outline(parseMessageText(text, [], { image }))).toBe('p(image<https://a.com/c.png>(cat) [x][1])');
});

test("an app's rule that finds its mark only further on, or nothing, leaves the text whole", () => {
  const shout = { match: (source: string) => /!*/.exec(source), order: 20, parse: () => ({ content: [] }) };
  const late = { ...shout, match: (source: string) => /fire/.exec(source) };
  // Takes the place of the kit's `match` for text and stops at each space, so the expected result
  // also shows that the spaces survive and the pieces are joined again.
  const text = { match: (source: string) => /^\w+/.exec(source) };
  expect(outline(parseMessageText('*a* on fire', [], { late, shout, text }))).toBe('p(em(a) on fire)');
});
