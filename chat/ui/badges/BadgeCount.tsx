/*
 * Draws a count or short text in a bordered, shadowed pill whose measures come from a table by
 * size. AvatarStack uses it for the people it leaves out. The text ignores the system's font
 * scaling, because the pill's height is fixed.
 */
import { Text } from 'react-native';
import { createStyles } from '../../theme/createStyles';
import { shadowOf } from '../../theme/shadowOf';
import { primitives } from '../../theme/tokens/primitives';
import { Box } from '../box/Box';
import { round } from '../shapes';

/**
 * The minimum width equals the height, so a single digit does not make the pill narrower than it
 * is high, and longer text widens it.
 */
const size = (side: number, paddingHorizontal: number, fontSize: number) => ({
  pill: { height: side, minWidth: side, paddingHorizontal },
  text: { fontSize },
});

/**
 * The keys also form the type of the `size` prop, so a new entry here is accepted there at once.
 */
const SIZES = {
  xl: size(40, primitives.spacingSm, primitives.typographyFontSizeSm),
  lg: size(32, primitives.spacingXs, primitives.typographyFontSizeSm),
  md: size(24, primitives.spacingXs, primitives.typographyFontSizeSm),
  sm: size(20, primitives.spacingXxs, primitives.typographyFontSizeXxs),
};

export interface BadgeCountProps {
  count: number | string;
  size?: keyof typeof SIZES;
}

/** A neutral pill for the number of people who are not shown. */
export function BadgeCount({ count, size = 'sm' }: BadgeCountProps) {
  const styles = useStyles();
  return (
    <Box style={[styles.pill, SIZES[size].pill]}>
      <Text allowFontScaling={false} style={[styles.text, SIZES[size].text]}>
        {count}
      </Text>
    </Box>
  );
}

const useStyles = createStyles(({ semantics }) => ({
  pill: {
    ...round,
    ...shadowOf(primitives.lightElevation2),
    backgroundColor: semantics.badgeBgDefault,
    borderColor: semantics.borderCoreSubtle,
    borderWidth: 1,
  },
  text: {
    color: semantics.badgeText,
    fontWeight: primitives.typographyFontWeightBold,
    includeFontPadding: false,
  },
}));
