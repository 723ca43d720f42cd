/**
 * Holds the raw palette, sizes and type values as flat records, most of whose keys join a prefix
 * and a step. One generic builder makes those records, and the colour scales add to it the eleven
 * steps listed here, from the lightest at 50 to the darkest at 900. All of it is computed once,
 * when the module loads.
 */
const SCALE_STEPS = [50, 100, 150, 200, 300, 400, 500, 600, 700, 800, 900] as const;

/** `named('size', [2, 4], Number)` gives `{ size2: 2, size4: 4 }`. */
function named<Prefix extends string, const Step extends number, Value>(
  prefix: Prefix,
  steps: readonly Step[],
  valueAt: (step: Step, index: number) => Value,
) {
  // The callback gets the position as its second argument. Number, String, white and black use the
  // first alone, while scale needs the second.
  const entries = steps.map((step, index) => [`${prefix}${step}`, valueAt(step, index)]);
  // Object.fromEntries loses the exact keys. The cast restores them from the literal types of
  // prefix and steps, so that reading spacing.space9, a step that is not listed, is a type error.
  return Object.fromEntries(entries) as Record<`${Prefix}${Step}`, Value>;
}

function scale<Name extends string>(name: Name, lightToDark: string) {
  // Splits at single spaces, so a doubled space would add an empty entry and shift the colours
  // after it by one step.
  const colors = lightToDark.split(' ');
  // Pairs by position: '#4586ff' is the sixth colour of the blue list and 400 the sixth step, so
  // it becomes blue400. A list that is one short would leave its 900 undefined, which the cast
  // hides from the type checker.
  return named(name, SCALE_STEPS, (_step, index) => colors[index] as string);
}

/**
 * Takes the percentage that also ends the token's name: baseTransparentWhite15 is rgba(255, 255,
 * 255, 0.15).
 */
const white = (percent: number) => `rgba(255, 255, 255, ${percent / 100})`;
const black = (percent: number) => `rgba(0, 0, 0, ${percent / 100})`;

/** Raw values. They feed the other token groups; no view reads them. */
export const foundations = {
  blur: { subtle: 25, strong: 50 },
  colors: {
    baseBlack: '#000000',
    baseWhite: '#ffffff',
    baseTransparent0: white(0),
    ...named('baseTransparentWhite', [0, 10, 15, 20, 25, 30, 50, 70, 75], white),
    ...named('baseTransparentBlack', [0, 5, 10, 15, 20, 25, 50, 70, 75], black),
    ...scale(
      'slate',
      '#f6f8fa #ebeef1 #d5dbe1 #c0c8d2 #a3acba #87909f #687385 #545969 #414552 #30313d #1a1b25',
    ),
    ...scale(
      'neutral',
      '#f8f8f8 #efefef #d8d8d8 #c4c4c4 #ababab #8f8f8f #6a6a6a #565656 #464646 #323232 #1c1c1c',
    ),
    ...scale(
      'blue',
      '#f3f7ff #e3edff #c3d9ff #a5c5ff #78a8ff #4586ff #005fff #1b53bd #19418d #142f63 #091a3b',
    ),
    ...scale(
      'cyan',
      '#f1fbfc #d1f3f6 #a9e4ea #72d7e0 #45bcc7 #1e9ea9 #248088 #006970 #065056 #003a3f #002124',
    ),
    ...scale(
      'green',
      '#e1ffee #bdfcdb #8febbd #59dea3 #00c384 #00a46e #277e59 #006643 #004f33 #003a25 #002213',
    ),
    ...scale(
      'purple',
      '#f7f8ff #ecedff #d4d7ff #c1c5ff #a1a3ff #8482fc #644af9 #553bd8 #4032a1 #2e2576 #1a114d',
    ),
    ...scale(
      'yellow',
      '#fef9da #fcedb9 #fcd579 #f6bf57 #fa922b #f26d10 #c84801 #a82c00 #842106 #5f1a05 #331302',
    ),
    ...scale(
      'red',
      '#fff5fa #ffe7f2 #ffccdf #ffb1cd #fe87a1 #fc526a #d90d10 #b3093c #890d37 #68052b #3e021a',
    ),
    ...scale(
      'violet',
      '#fef4ff #fbe8fe #f7cffc #eeb5f4 #e68bec #d75fe7 #b716ca #9d00ae #7c0089 #5c0066 #36003d',
    ),
    ...scale(
      'lime',
      '#f1fde8 #d4ffb0 #b1ee79 #9cda5d #78c100 #639e11 #4b7a0a #3e6213 #355315 #203a00 #112100',
    ),
  },
  layout: named(
    'size',
    [
      2, 4, 6, 8, 10, 12, 13, 14, 15, 16, 17, 18, 20, 22, 24, 28, 32, 40, 48, 56, 64, 80, 128, 144, 208, 240,
      320, 480, 560, 640, 760,
    ],
    Number,
  ),
  radius: { ...named('radius', [0, 2, 4, 6, 8, 12, 16, 20, 24, 32], Number), radiusFull: 9999 },
  spacing: named('space', [0, 2, 4, 6, 8, 10, 12, 14, 16, 20, 24, 32, 40, 48, 64, 80], Number),
  stroke: named('w', [80, 100, 120, 150, 200, 300, 400], (step) => step / 100),
  typography: {
    fontFamilyGeist: '"Geist"',
    fontFamilyGeistMono: '"Geist Mono"',
    fontFamilySfPro: '"SF Pro"',
    fontFamilySfMono: '"SF Mono"',
    fontFamilyRoboto: '"Roboto"',
    fontFamilyRobotoMono: '"Roboto Mono"',
    fontFamilyInter: '"Inter"',
    fontFamilyDmMono: '"DM Mono"',
    ...named('fontWeightW', [400, 500, 600, 700], String),
    ...named('fontSizeSize', [8, 10, 11, 12, 13, 14, 15, 16, 17, 18, 20, 22, 24, 28, 32, 40, 48, 64], Number),
    ...named('lineHeightLineHeight', [8, 10, 12, 13, 14, 15, 16, 17, 18, 20, 24, 28, 32, 40, 48], Number),
  },
};
