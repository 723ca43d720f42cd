import { parseBlocks, parseInline } from './nesting';
import { FENCED_SPAN, getCode, MULTI_LINE_SPAN, searchOutsideAtoms } from './syntax';
import type { MarkdownNode, Parse, ParseRule, ParseState } from './types';

/** Deeper quotes and lists would leave their text no room in a bubble. */
const MAX_DEPTH = 4;
/** A block that scrolls sideways weighs as much as this many plain ones. */
const SCROLLER_COST = 15;

const HEADING = /^ *(#{1,6}) +(?=\S)/;
const QUOTE = /^ *>+ +\S/;
const QUOTED_LINE = /^ *>+( |$)/;
// "+" is no bullet and "007." no number: each would be drawn as something else.
const BULLET = /^( *)(?:[-*]|(0|[1-9]\d{0,8})\.) +(?=\S)/;
const TABLE = /^[^\n|]*\|[^\n]*\n(?=[-: ]*\|)[|: ]*-[-|: ]*\n/;
const CODE_BLOCK = new RegExp(String.raw`^[^\S\n]*(${FENCED_SPAN})([^\S\n]*\n)?`);

const findBlockEnd = searchOutsideAtoms(String.raw`\n[^\S\n]*\n|${MULTI_LINE_SPAN}`);
const findPipe = searchOutsideAtoms(String.raw`\|`);

/** The text up to the next blank line or code block. */
function untilBlockEnd(source: string) {
  const end = findBlockEnd(source, ({ index }) => index > 0);
  return end < 0 ? source : source.slice(0, end);
}

function countWhile(lines: string[], belongs: (line: string, index: number) => boolean) {
  const end = lines.findIndex((line, index) => !belongs(line, index));
  return end < 0 ? lines.length : end;
}

interface LineBlock {
  begins: RegExp;
  cost?: (lines: string[]) => number;
  /** How many of the lines belong to the block. */
  length: (lines: string[]) => number;
  parse: (lines: string[], parse: Parse, state: ParseState) => Partial<MarkdownNode>;
}

/** A block of whole lines. One that the text can't afford is left to the paragraph, which draws it as typed. */
const lineBlock = (order: number, { begins, cost = () => 1, ...block }: LineBlock): ParseRule => ({
  order,
  match: (source, state) => {
    if (state.inline || state.depth >= MAX_DEPTH || !begins.test(source)) return null;
    const text = untilBlockEnd(source);
    if (!begins.test(`${text}\n`)) return null;
    const all = text.split('\n');
    const lines = all.slice(0, block.length(all));
    return cost(lines) <= state.budget ? [lines.join('\n')] : null;
  },
  parse: ([text], parse, state) => {
    const lines = text.split('\n');
    state.budget -= cost(lines);
    return block.parse(lines, parse, state);
  },
});

function readBullet(line = '') {
  const [, indent, number] = BULLET.exec(line) ?? [];
  return indent === undefined
    ? undefined
    : { indent: indent.length, number: number ? Number(number) : undefined };
}

/** The lines of each item. A number out of turn begins another list, so that every item keeps the one it was given. */
function readItems(lines: string[]) {
  const first = readBullet(lines[0]);
  const items: string[][] = [];
  for (const line of lines) {
    const bullet = readBullet(line);
    const nextNumber = first?.number === undefined ? undefined : first.number + items.length;
    if (!bullet || bullet.indent > (first?.indent ?? 0)) items.at(-1)?.push(line);
    else if (bullet.number === nextNumber) items.push([line]);
    else break;
  }
  return items;
}

function parseItem(lines: string[], parse: Parse, state: ParseState) {
  const own = countWhile(lines, (line, index) => index === 0 || !BULLET.test(line));
  const text = lines.slice(0, own).join('\n').replace(BULLET, '');
  return [...parseInline(parse, text, state), ...parseBlocks(parse, lines.slice(own), state)];
}

function readCells(line: string) {
  const cells = [];
  let rest = line.trim().replace(/^\|/, '');
  for (let pipe = findPipe(rest); pipe >= 0; pipe = findPipe(rest)) {
    cells.push(rest.slice(0, pipe));
    rest = rest.slice(pipe + 1);
  }
  return rest ? [...cells, rest] : cells;
}

/** The header first, without the line of dashes under it. */
const readRows = (lines: string[]) => lines.filter((_, index) => index !== 1).map(readCells);

const countColumns = (rows: unknown[][]) => Math.max(1, ...rows.map((row) => row.length));

export const blockRules: Record<string, ParseRule> = {
  newline: {
    order: -1,
    match: (source, state) => (state.inline ? null : /^\s*\n/.exec(source)),
    parse: () => [],
  },
  heading: lineBlock(0, {
    begins: HEADING,
    length: () => 1,
    parse: ([line = ''], parse, state) => ({
      content: parseInline(parse, line.replace(HEADING, ''), state),
      level: HEADING.exec(line)?.[1]?.length,
    }),
  }),
  codeBlock: {
    order: 4,
    match: (source, state) => {
      const capture = state.inline || state.budget < SCROLLER_COST ? null : CODE_BLOCK.exec(source);
      const [, span = '', lineEnd] = capture ?? [];
      return getCode(span).trim() && (lineEnd || span.includes('\n')) ? capture : null;
    },
    parse: ([, span = ''], _, state) => {
      state.budget -= SCROLLER_COST;
      // A word after the opening fence stays: in a chat it is more often the first word than a language.
      return {
        content: getCode(span)
          .replace(/^\s*\n/, '')
          .trimEnd(),
      };
    },
  },
  blockQuote: lineBlock(6, {
    begins: QUOTE,
    length: (lines) => countWhile(lines, (line) => QUOTED_LINE.test(line)),
    parse: (lines, parse, state) => {
      const quoted = lines.map((line) => line.replace(/^ *> ?/, ''));
      return { content: parseBlocks(parse, quoted, state) };
    },
  }),
  list: lineBlock(7, {
    begins: BULLET,
    cost: (lines) => lines.length,
    length: (lines) => readItems(lines).flat().length,
    parse: (lines, parse, state) => {
      const start = readBullet(lines[0])?.number;
      return {
        items: readItems(lines).map((item) => parseItem(item, parse, state)),
        ordered: start !== undefined,
        start,
      };
    },
  }),
  table: lineBlock(9, {
    begins: TABLE,
    cost: (lines) => SCROLLER_COST + lines.length * countColumns(readRows(lines)),
    length: (lines) => countWhile(lines, (line) => line.includes('|')),
    parse: (lines, parse, state) => {
      const rows = readRows(lines).map((row) => row.map((cell) => parseInline(parse, cell, state)));
      // A row may be longer than the header, and only columns with a header cell are drawn.
      const header = Array.from({ length: countColumns(rows) }, (_, column) => rows[0]?.[column] ?? []);
      return { cells: rows.slice(1), header };
    },
  }),
  paragraph: {
    order: 11,
    match: (source, state) => (state.inline ? null : [state.budget > 0 ? untilBlockEnd(source) : source]),
    parse: ([text], parse, state) => {
      state.budget -= 1;
      return { content: parseInline(parse, text, state) };
    },
  },
};
