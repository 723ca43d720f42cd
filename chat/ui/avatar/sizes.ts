/*
 * Holds the measures that avatars, their initials and their presence dots share, in tables keyed
 * by avatar size. An avatar size leads through `indicatorSizes` to a dot size, and that to the
 * dot's measures. The dot's offsets are computed from the other tables when the module loads, so
 * those must be defined first.
 */
import { StyleSheet } from 'react-native';
import { primitives } from '../../theme/tokens/primitives';
import { square } from '../shapes';

export type AvatarSize = '2xl' | 'xl' | 'lg' | 'md' | 'sm' | 'xs';
export type OnlineIndicatorSize = 'xl' | 'lg' | 'md' | 'sm';

/**
 * Calls `value` once per size. Spelling out the keys lets the compiler report a size that was
 * added to the type but not here.
 */
const bySize = <Value>(value: (size: AvatarSize) => Value): Record<AvatarSize, Value> => ({
  '2xl': value('2xl'),
  xl: value('xl'),
  lg: value('lg'),
  md: value('md'),
  sm: value('sm'),
  xs: value('xs'),
});

export const avatarSizes = StyleSheet.create(
  bySize((size) => square({ '2xl': 80, xl: 48, lg: 40, md: 32, sm: 24, xs: 20 }[size])),
);

export const iconSizes = { '2xl': 32, xl: 24, lg: 20, md: 16, sm: 12, xs: 10 } as const;

export const numberOfInitials = { '2xl': 2, xl: 2, lg: 2, md: 2, sm: 1, xs: 1 } as const;

export const indicatorSizes = { '2xl': 'xl', xl: 'xl', lg: 'lg', md: 'md', sm: 'sm', xs: 'sm' } as const;

export const onlineIndicatorSizes = {
  xl: { ...square(16), borderWidth: 2 },
  lg: { ...square(14), borderWidth: 2 },
  md: { ...square(12), borderWidth: 2 },
  sm: { ...square(8), borderWidth: 1 },
};

/** Puts the centre of the presence dot on the avatar's circle, at 45 degrees. */
export const indicatorPositions = bySize((size) => {
  const dot = onlineIndicatorSizes[indicatorSizes[size]].width;
  // The circle at 45 degrees lies r × (1 - √½) in from the box's edges, and half a dot is taken
  // off to centre it. For "2xl" that is 11.72 - 8 = 3.72, rounded to 4. For "sm", 3.51 - 4 = -0.49
  // gives 0, where Math.round would give -0.
  const offset = Math.floor((avatarSizes[size].width / 2) * (1 - Math.SQRT1_2) - dot / 2 + 0.5);
  return { end: offset, top: offset };
});

const initials = (fontSize: number, lineHeight: number) =>
  ({ fontSize, fontWeight: primitives.typographyFontWeightSemiBold, lineHeight }) as const;

export const fontSizes = StyleSheet.create({
  '2xl': initials(primitives.typographyFontSizeXl, primitives.typographyLineHeightRelaxed),
  xl: initials(primitives.typographyFontSizeLg, primitives.typographyLineHeightRelaxed),
  lg: initials(primitives.typographyFontSizeMd, primitives.typographyLineHeightNormal),
  md: initials(primitives.typographyFontSizeSm, primitives.typographyLineHeightNormal),
  sm: initials(primitives.typographyFontSizeSm, primitives.typographyLineHeightNormal),
  xs: initials(primitives.typographyFontSizeXs, primitives.typographyLineHeightTight),
});
