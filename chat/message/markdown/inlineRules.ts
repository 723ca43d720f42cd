import { parseInline, textNode } from './nesting';
import { CODE_SPAN, getCode, LINK, searchOutsideAtoms, unescapeText } from './syntax';
import type { Capture, ParseRule, ParseState } from './types';

const CHARACTERS_PER_POINT = 200;
const MAX_MARKS = 3;
const MARKS = String.raw`\*+|_+|~+`;
const OPENING_MARKS = new RegExp(`^(?:${MARKS})`);
const findMarks = searchOutsideAtoms(MARKS);

// Marks count only around whole words, so that 2*3*4, file_name_here and -_- keep theirs. Emojis are no words.
const MAY_PRECEDE = /^$|\uFE0F|[\s("'\uDC00-\uDFFF]/;
const MAY_FOLLOW = /^$|[\s.,;:!?)\\\uD800-\uDBFF]/;
/** Punctuation of any script, such as “, ¿, 。 and ،, and the emojis that are one unit long, such as ✨. */
const FURTHER_SIGN = /(?![!-~])[\p{P}\p{Extended_Pictographic}]/u;
const WORD_OR_PICTURE = /[^\s!-/:-@[-`{-~]/;
/** Without what faces are made of: letters that only modify others are eyes, and some lone ones are mouths. */
const WORD = /[\p{Lu}\p{Ll}\p{Lo}\p{M}\p{N}]{2}|^(?![03OUVWXouvwx])[\dA-Za-z]$/u;
/** Of the spans that end in a slash only a single word is marked: the others are paths such as *.ts and src/*. */
const WORD_AND_SLASH = /^[\p{L}\p{N}][^\s/]*\/$/u;

// Asterisks may also stand in *yes*/*no*, *Mon*-*Fri* and **photo**-book. Underscores there belong to names of files.
const JOINED_START = /^[-/]\*+[\p{L}\p{N}]/u;
const JOINED_END = /^[\p{L}\p{M}\p{N}]\*+(?:-|\/\*)/u;

const isAmong = (signs: RegExp, sign: string) => signs.test(sign) || FURTHER_SIGN.test(sign);

/** The marks of a face such as (*´ω｀*) are its cheeks, one on each side. Doubled, as in (**5**), they are marks. */
const isFace = (before: string, marks: string, content: string, after: string) =>
  marks.length === 1 && /[(（]/.test(before) && /[)）]/.test(after) && !WORD.test(content);

/** An address that is its own label has no blanks, and its signs are no marks. */
const WORDED_LABEL = /^[*_~]|\s/;

const inline = (pattern: RegExp) => (source: string, state: ParseState) =>
  state.inline ? pattern.exec(source) : null;

/** Captures the span, its content and its marks. */
function matchMarked(kinds: string[], source: string, state: ParseState): Capture | null {
  // Asked first, so that a long row of marks is not measured anew at each of them.
  const before = state.prevCapture?.[0].slice(-1) ?? '';
  const mayOpen =
    /^[*_~]/.test(source) &&
    state.inline &&
    state.budget > 0 &&
    (isAmong(MAY_PRECEDE, before) || JOINED_START.test(before + source.slice(0, MAX_MARKS + 1)));
  const marks = mayOpen && OPENING_MARKS.exec(source)?.[0];
  if (!marks || !kinds.includes(marks)) return null;
  const rest = source.slice(marks.length);
  if (/^\s/.test(rest)) return null;

  const end = findMarks(
    rest,
    ({ 0: found, index }) =>
      found === marks &&
      (/[^\s/]/.test(rest.charAt(index - 1)) || WORD_AND_SLASH.test(rest.slice(0, index))) &&
      (isAmong(MAY_FOLLOW, rest.charAt(index + marks.length)) ||
        JOINED_END.test(rest.slice(index - 1, index + MAX_MARKS + 2))),
  );
  // The reading is paid for too, or a text full of marks that never close would be read once for each.
  state.budget -= 1 + Math.floor((end < 0 ? rest.length : end) / CHARACTERS_PER_POINT);
  const content = rest.slice(0, Math.max(0, end));
  const after = rest.charAt(end + marks.length);
  const isMarked = WORD_OR_PICTURE.test(content) && !isFace(before, marks, content, after);
  return isMarked ? [marks + content + marks, content, marks] : null;
}

const marked = (order: number, ...kinds: string[]): ParseRule => ({
  order,
  match: (source, state) => matchMarked(kinds, source, state),
  parse: ([, inside = '', marks = ''], parse, state) => {
    const content = parseInline(parse, inside, state);
    return { content: marks.length === 3 ? [{ type: 'em', content }] : content };
  },
});

/** A picture would be fetched from another person's address, and a reference would hide its definition. */
const switchedOff = (order: number): ParseRule => ({
  order,
  match: () => null,
  parse: ([whole, label = whole, target]) => ({
    content: [textNode(unescapeText(label))],
    target: unescapeText(target),
  }),
});

export const inlineRules: Record<string, ParseRule> = {
  escape: {
    order: 12,
    match: inline(/^\\./),
    parse: ([escaped]) => textNode(unescapeText(escaped)),
  },
  link: {
    order: 17,
    match: inline(new RegExp(`^${LINK}`)),
    parse: ([, label = '', target], parse, state) => ({
      content: WORDED_LABEL.test(label) ? parseInline(parse, label, state) : [textNode(unescapeText(label))],
      target: unescapeText(target),
    }),
  },
  image: switchedOff(18),
  reflink: switchedOff(19),
  em: marked(21, '*', '_'),
  strong: marked(21, '**', '***'),
  u: marked(21, '__'),
  del: marked(22, '~~'),
  inlineCode: {
    order: 23,
    match: inline(new RegExp(`^(?:${CODE_SPAN})`)),
    parse: ([span]) => (getCode(span).trim() ? { content: getCode(span) } : textNode(span)),
  },
  mentions: {
    order: 24.5,
    match: (source, state) => {
      const mention = source[0] === '@' && state.mentions.find(({ written }) => source.startsWith(written));
      return mention ? [mention.written, mention.shown] : null;
    },
    parse: ([, shown = '']) => ({ content: [textNode(shown)] }),
  },
  text: {
    order: 25,
    // It stops before every sign, since an app's rule may begin at any of them.
    match: (source) => /^[\s\S][\dA-Za-z\s\u00C0-\uFFFF]*/.exec(source),
    parse: ([content]) => ({ content }),
  },
};
