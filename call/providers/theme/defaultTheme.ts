/*
 * Holds the built-in values that theming starts from: size scales, typefaces, general defaults,
 * colours and the style slots. The type of a theme is taken from this one object, so value and
 * type cannot drift apart. `slots` is spread last, so a slot that shared a name with an earlier
 * group would replace it.
 */
import type { TextStyle } from 'react-native';
import type { DeepPartial } from '../../../common';
import { colors } from './colors';
import { slots } from './slots';

type Typeface = Pick<TextStyle, 'fontSize' | 'fontWeight'>;

/**
 * The arguments run from the smallest size to the largest: `scale(16, 24, 36, 44, 56)` makes `lg`
 * 44.
 */
const scale = (xs: number, sm: number, md: number, lg: number, xl: number) => ({ xs, sm, md, lg, xl });

const typeface = (fontSize: number, fontWeight: Typeface['fontWeight']): Typeface => ({
  fontSize,
  fontWeight,
});

/** The base that `mergeThemes` copies. Views read `useTheme` instead. */
export const defaultTheme = {
  variants: {
    roundButtonSizes: scale(16, 24, 36, 44, 56),
    borderRadiusSizes: scale(4, 8, 16, 24, 32),
    buttonSizes: scale(40, 50, 60, 70, 80),
    iconSizes: scale(15, 20, 25, 30, 35),
    avatarSizes: scale(50, 90, 100, 160, 180),
    spacingSizes: scale(4, 8, 16, 24, 32),
    fontSizes: scale(8, 12, 16, 20, 24),
    /** What every full screen keeps free inside its edges. */
    insets: { top: 0, right: 0, bottom: 0, left: 0 },
  },
  typefaces: {
    heading4: typeface(34, '400'),
    heading5: typeface(24, '400'),
    heading6: typeface(20, '500'),
    subtitle: typeface(16, '400'),
    subtitleBold: typeface(16, '500'),
    bodyBold: typeface(16, '600'),
    caption: typeface(10, '400'),
  },
  defaults: {
    color: colors.primary,
    backgroundColor: colors.sheetPrimary,
    margin: 10,
    padding: 10,
    fontSize: 16,
    fontWeight: '500' as Typeface['fontWeight'],
    borderRadius: 32,
    iconSize: 28,
    borderColor: colors.buttonPrimary,
    borderWidth: 1,
  },
  colors,
  ...slots,
};

/**
 * A key added to the object above becomes required in each full theme.
 */
export type CallTheme = typeof defaultTheme;

/** Overrides of any part of a theme. */
export type CallThemeStyle = DeepPartial<CallTheme>;
