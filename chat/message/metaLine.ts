import { primitives } from '../theme/tokens/primitives';

export const META_ICON_SIZE = 16;

/** A line of small print above or below a bubble. */
export const metaLine = {
  alignItems: 'center',
  flexDirection: 'row',
  gap: primitives.spacingXxs,
  maxWidth: '100%',
  paddingVertical: primitives.spacingXxs,
} as const;

export const metaText = {
  fontSize: primitives.typographyFontSizeXs,
  fontWeight: primitives.typographyFontWeightRegular,
  lineHeight: primitives.typographyLineHeightTight,
} as const;

export const strongMetaText = { ...metaText, fontWeight: primitives.typographyFontWeightSemiBold } as const;
