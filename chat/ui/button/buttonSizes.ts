import { primitives } from '../../theme/tokens/primitives';

export const buttonSizes = {
  sm: { height: 32, width: 32 },
  md: { height: 40, width: 40 },
  lg: { height: 48, width: 48 },
} as const;

/** The horizontal inner space of a button with a label. */
export const buttonPadding = {
  sm: primitives.spacingSm,
  md: primitives.spacingMd,
  lg: primitives.spacingLg,
} as const;

export type ButtonSize = keyof typeof buttonSizes;
