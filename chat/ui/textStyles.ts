import { primitives } from '../theme/tokens/primitives';

export const bodyText = {
  fontSize: primitives.typographyFontSizeMd,
  fontWeight: primitives.typographyFontWeightRegular,
  lineHeight: primitives.typographyLineHeightNormal,
} as const;

export const strongText = { ...bodyText, fontWeight: primitives.typographyFontWeightSemiBold } as const;

export const smallText = { ...bodyText, fontSize: primitives.typographyFontSizeSm } as const;

export const finePrint = {
  fontSize: primitives.typographyFontSizeXs,
  fontWeight: primitives.typographyFontWeightRegular,
  lineHeight: primitives.typographyLineHeightTight,
} as const;

export const strongFinePrint = { ...finePrint, fontWeight: primitives.typographyFontWeightSemiBold } as const;

/** For a text whose frame does not grow with it: a phone's largest texts would stand out, or be cut. */
export const framedText = { maxFontSizeMultiplier: 1.3 } as const;
