/*
 * Draws a count in a pill coloured by type, inside a ring that sets it off from what lies behind.
 * Size and type are chosen separately: one picks the measures from a table, the other a background
 * from the theme's styles. The remaining props go to the text, not to the pill.
 */
import { Text } from 'react-native';
import { createStyles } from '../../theme/createStyles';
import { primitives } from '../../theme/tokens/primitives';
import { Box } from '../box/Box';
import { round } from '../shapes';

const SIZES = {
  sm: { pill: { height: 20, minWidth: 20 }, text: { fontSize: primitives.typographyFontSizeSm } },
  xs: { pill: { height: 16, minWidth: 16 }, text: { fontSize: primitives.typographyFontSizeXxs } },
};

export interface BadgeNotificationProps {
  accessibilityLabel?: string;
  /** Drawn unchanged: the caller caps it. */
  count: number | string;
  size?: keyof typeof SIZES;
  testID?: string;
  /**
   * Each value is also the name of a style below, so a new type needs a style of the same name.
   */
  type?: 'error' | 'neutral' | 'primary';
}

/** A coloured pill for unread counts and numbered selections. */
export function BadgeNotification({ count, size = 'sm', type = 'primary', ...text }: BadgeNotificationProps) {
  const styles = useStyles();
  // The ring sets no height, so its border adds to the pill: 20 + 2 × 2 = 24 for "sm". The text's
  // fixed props follow the spread and so win over it.
  return (
    <Box style={styles.ring}>
      <Box style={[styles.pill, styles[type], SIZES[size].pill]}>
        <Text {...text} allowFontScaling={false} style={[styles.text, SIZES[size].text]}>
          {count}
        </Text>
      </Box>
    </Box>
  );
}

const useStyles = createStyles(({ semantics }) => ({
  error: { backgroundColor: semantics.badgeBgError },
  neutral: { backgroundColor: semantics.badgeBgNeutral },
  pill: { ...round, paddingHorizontal: primitives.spacingXxs },
  primary: { backgroundColor: semantics.badgeBgPrimary },
  ring: { borderColor: semantics.badgeBorder, borderRadius: primitives.radiusMax, borderWidth: 2 },
  text: {
    color: semantics.badgeTextOnAccent,
    fontWeight: primitives.typographyFontWeightBold,
    includeFontPadding: false,
  },
}));
