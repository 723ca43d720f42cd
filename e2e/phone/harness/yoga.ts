import Yoga, { type Node as Box, type MeasureFunction } from 'yoga-layout';
import type { Loose } from './runtime';
import type { Props } from './views';

const CHOICES: Record<string, string> = {
  alignContent: 'ALIGN',
  alignItems: 'ALIGN',
  alignSelf: 'ALIGN',
  display: 'DISPLAY',
  flexDirection: 'FLEX_DIRECTION',
  flexWrap: 'WRAP',
  justifyContent: 'JUSTIFY',
  overflow: 'OVERFLOW',
};
const GUTTERS: Record<string, string> = { gap: 'all', rowGap: 'row', columnGap: 'column' };
const EDGES: Record<string, string> = {
  '': 'all',
  inset: 'all',
  Block: 'vertical',
  Inline: 'horizontal',
  InlineStart: 'start',
  InlineEnd: 'end',
};
const SIZE = /^(width|height|(min|max)(Width|Height)|flex(Grow|Shrink|Basis)?|aspectRatio)$/;
const SPACING = /^(margin|padding|border(?=\w*Width$))(\w*?)(?:Width)?$/;
const OFFSET = /^(top|bottom|left|right|start|end|inset)$/;

const constant = (group: string, value: string) =>
  (Yoga as Loose)[`${group}_${value.toUpperCase().replace('-', '_').replace('NOWRAP', 'NO_WRAP')}`];
const edge = (name: string) => constant('EDGE', EDGES[name] ?? name);

/** Hands those of the props to the layout engine that are its own. */
export function applyStyle(box: Box, props: Props) {
  const set = (name: string, ...values: unknown[]) =>
    (box as Loose)[`set${name[0]!.toUpperCase()}${name.slice(1)}`](...values);
  for (const [key, value] of Object.entries(props)) {
    if (value == null) continue;
    const [, spacing, side = ''] = SPACING.exec(key) ?? [];
    if (spacing) set(spacing, edge(side), value);
    else if (SIZE.test(key)) set(key, value);
    else if (OFFSET.test(key)) box.setPosition(edge(key), value);
    else if (CHOICES[key]) set(key, constant(CHOICES[key], value));
    else if (GUTTERS[key]) box.setGap(constant('GUTTER', GUTTERS[key]), value);
    else if (key === 'position') box.setPositionType(constant('POSITION_TYPE', value));
  }
}

/** There are no fonts here: every letter is half as wide as it is high. */
export function measureText(text: string, props: Props, textScale: number): MeasureFunction {
  const { allowFontScaling, fontSize, lineHeight, maxFontSizeMultiplier, numberOfLines } = props;
  const scale = allowFontScaling === false ? 1 : Math.min(textScale, maxFontSizeMultiplier || Infinity);
  const size = (fontSize ?? 14) * scale;
  const widths = text.split('\n').map((line) => (line.length * size) / 2);
  return (room) => {
    const lines = widths.reduce((sum, width) => sum + (Math.ceil(width / room) || 1), 0);
    return {
      width: Math.min(Math.max(...widths), room || Infinity),
      height: Math.min(lines, numberOfLines || Infinity) * (lineHeight * scale || size * 1.3),
    };
  };
}
