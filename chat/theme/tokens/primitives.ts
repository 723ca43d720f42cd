/*
 * Maps scales of step names onto the raw foundation values and adds shadows built from an offset,
 * a blur and an opacity. A step name means a different amount in each scale: Xs is 4 for radius, 8
 * for spacing and 12 for font size. The font weights are numbers written out here, whereas the
 * foundations hold them as strings. Shadows come in a light and a dark set of four, and the reader
 * picks the set.
 */
import { foundations } from './foundations';

/**
 * Read while the module loads, so the foundations must be complete by then and cannot import
 * anything from here. Their keys are exact types, so naming a step that they lack fails the type
 * check.
 */
const { radius, spacing, typography } = foundations;

// `boxShadow` is the one form of shadow that both phones and the browser draw alike.
const shadow = (offset: number, blur: number, opacity: number) => ({
  boxShadow: `0px ${offset}px ${blur}px rgba(0, 0, 0, ${opacity})`,
});

/** The named steps of spacing, corner radius, type and elevation: the same in both schemes and in every theme. */
export const primitives = {
  radiusNone: radius.radius0,
  radiusXxs: radius.radius2,
  radiusXs: radius.radius4,
  radiusSm: radius.radius6,
  radiusMd: radius.radius8,
  radiusLg: radius.radius12,
  radiusXl: radius.radius16,
  radius2xl: radius.radius20,
  radius3xl: radius.radius24,
  radius4xl: radius.radius32,
  radiusMax: radius.radiusFull,
  spacingNone: spacing.space0,
  spacingXxxs: spacing.space2,
  spacingXxs: spacing.space4,
  spacingXs: spacing.space8,
  spacingSm: spacing.space12,
  spacingMd: spacing.space16,
  spacingLg: spacing.space20,
  spacingXl: spacing.space24,
  spacing2xl: spacing.space32,
  spacing3xl: spacing.space40,
  typographyFontFamilySans: typography.fontFamilyRoboto,
  typographyFontFamilyMono: typography.fontFamilyRobotoMono,
  typographyFontSizeMicro: typography.fontSizeSize8,
  typographyFontSizeXxs: typography.fontSizeSize10,
  typographyFontSizeXs: typography.fontSizeSize12,
  typographyFontSizeSm: typography.fontSizeSize14,
  typographyFontSizeMd: typography.fontSizeSize16,
  typographyFontSizeLg: typography.fontSizeSize18,
  typographyFontSizeXl: typography.fontSizeSize20,
  typographyFontSize2xl: typography.fontSizeSize24,
  typographyFontWeightRegular: 400,
  typographyFontWeightMedium: 500,
  typographyFontWeightSemiBold: 600,
  typographyFontWeightBold: 700,
  typographyLineHeightTight: typography.lineHeightLineHeight16,
  typographyLineHeightNormal: typography.lineHeightLineHeight20,
  typographyLineHeightRelaxed: typography.lineHeightLineHeight24,
  lightElevation1: shadow(1, 2.83, 0.296),
  lightElevation2: shadow(2, 5.68, 0.3136),
  lightElevation3: shadow(3.5, 11.1, 0.3616),
  lightElevation4: shadow(5.4, 16.92, 0.4096),
  darkElevation1: shadow(1.49, 3.69, 0.424),
  darkElevation2: shadow(2, 5.63, 0.44),
  darkElevation3: shadow(3.49, 11.08, 0.4696),
  darkElevation4: shadow(5.38, 16.89, 0.5136),
} as const;
