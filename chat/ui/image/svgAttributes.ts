/**
 * Decides whether an SVG attribute, given by name and value, may be drawn. The string constants
 * are pieces of regular expressions that `matching` joins into whole-value tests, while path data
 * and point lists go through a small reader that counts arguments. `CHECKS` pairs groups of names
 * with a test and is flattened once, at load, into the map that the exported function looks names
 * up in. A name that is not in the map is refused.
 */
const NUMBER = String.raw`[+-]?(?:\d+(?:\.\d*)?|\.\d+)(?:[eE][+-]?\d+)?`;
const LENGTH = `${NUMBER}(?:%|px|pt|em)?`;
const COLOUR = String.raw`#[\da-fA-F]+|[a-zA-Z]+|(?:rgb|hsl)a?\([\d\s.,%/]+\)`;
const REFERENCE = String.raw`url\(#[\w.:-]+\)`;
const MAX_SHORT_VALUE = 300;

/**
 * The group keeps `^` and `$` bound to the whole source: without it, `butt|round|square` would
 * accept any text that starts with `butt`. The length is tested first, so a longer value never
 * reaches the pattern.
 */
const matching = (source: string) => {
  const pattern = new RegExp(`^(?:${source})$`);
  return (value: string) => value.length <= MAX_SHORT_VALUE && pattern.test(value);
};

/**
 * Sticky patterns match exactly at `lastIndex`, so nothing between two arguments can be skipped
 * unseen.
 */
const SEPARATOR = /[\s,]*/y;
const ARGUMENT = { f: /[01]/y, n: new RegExp(NUMBER, 'y') };
/** For each path command its arguments: `n` a number, `f` a flag of one digit. */
const PATH_COMMANDS: Record<string, string> = {
  a: 'nnnffnn',
  c: 'nnnnnn',
  h: 'n',
  l: 'nn',
  m: 'nn',
  q: 'nnnn',
  s: 'nnnn',
  t: 'nn',
  v: 'n',
  z: '',
};

/**
 * Reads separators and arguments in turn, cycling through `kinds`, and accepts whole rounds alone:
 * for `nn`, `0,0 10` stops at a count of 3 and fails. Empty text fails too, unless `kinds` is
 * empty.
 */
function hasWholeArguments(text: string, kinds: string) {
  let at = 0;
  const take = (pattern: RegExp) => {
    // The patterns are shared between calls, so the position is set anew before each test.
    pattern.lastIndex = at;
    const found = pattern.test(text);
    if (found) at = pattern.lastIndex;
    return found;
  };
  let count = 0;
  while (take(SEPARATOR) && at < text.length) {
    // With empty `kinds` the index is NaN and the kind undefined, so anything but separators after
    // a `z` is refused. Flags take one digit each: `a5 5 0 0110 10` reads 0, 1 and then 10.
    const kind = kinds[count++ % kinds.length];
    if (!kind || !take(kind === 'f' ? ARGUMENT.f : ARGUMENT.n)) return false;
  }
  return kinds === '' || (count > 0 && count % kinds.length === 0);
}

/**
 * The lookahead keeps each letter with its arguments: `M0 0h5z` becomes `M0 0`, `h5` and `z`. An
 * unknown letter starts no step of its own, so it fails as an argument of the step before it.
 */
const isPath = (value: string) =>
  /^m/i.test(value) &&
  value
    .split(/(?=[achlmqstvz])/i)
    .every((step) => hasWholeArguments(step.slice(1), PATH_COMMANDS[step.charAt(0).toLowerCase()] ?? ''));

// The phone reads paths and lengths in native code, where a malformed one ends the app and no error
// boundary helps. So each value is checked, not only each name.
const CHECKS: [names: string, isValid: (value: string) => boolean][] = [
  ['cx cy dx dy fontSize fx fy height letterSpacing offset r rx ry', matching(LENGTH)],
  ['strokeDashoffset strokeWidth width x x1 x2 y y1 y2', matching(LENGTH)],
  ['fillOpacity opacity stopOpacity strokeMiterlimit strokeOpacity', matching(NUMBER)],
  ['color stopColor', matching(COLOUR)],
  ['fill stroke', matching(`${COLOUR}|${REFERENCE}`)],
  ['clipPath mask', matching(REFERENCE)],
  ['id', matching(String.raw`[\w.:-]+`)],
  ['clipRule fillRule', matching('evenodd|nonzero')],
  ['clipPathUnits gradientUnits maskContentUnits maskUnits', matching('objectBoundingBox|userSpaceOnUse')],
  ['strokeLinecap', matching('butt|round|square')],
  ['strokeLinejoin', matching('bevel|miter|round')],
  ['strokeDasharray', matching(String.raw`${NUMBER}(?:[\s,]+${NUMBER})*`)],
  ['display', matching('none')],
  ['dominantBaseline', matching('central|hanging|middle')],
  ['fontFamily', matching(String.raw`[\w\s,'"-]+`)],
  ['fontWeight', matching('normal|bold|[1-9]00')],
  ['textAnchor', matching('start|middle|end')],
  ['preserveAspectRatio', matching('none|xM(?:in|id|ax)YM(?:in|id|ax)(?: meet| slice)?')],
  ['viewBox', matching(String.raw`${NUMBER}(?:[\s,]+${NUMBER}){3}`)],
  [
    'gradientTransform transform',
    matching(String.raw`(?:(?:matrix|rotate|scale|skewX|skewY|translate)\s*\([\d\s.,eE+-]+\)[\s,]*)+`),
  ],
  ['points', (value) => hasWholeArguments(value, 'nn')],
  ['d', isPath],
];

/**
 * Names are matched exactly, in their camel-case form.
 */
const CHECK_BY_NAME = new Map(
  CHECKS.flatMap(([names, isValid]) => names.split(' ').map((name) => [name, isValid] as const)),
);

/** Whether this is a known drawing attribute with a well-formed value that points at nothing outside. */
export const isDrawingAttribute = (name: string, value: string) => CHECK_BY_NAME.get(name)?.(value) ?? false;
