/*
 * Draws a small dark pill with the Imgur icon and its name beside it. The icon comes from the
 * components context and the colours from the theme, so both follow what the surrounding providers
 * supply.
 */
import { Text, View } from 'react-native';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { createStyles } from '../../theme/createStyles';
import { primitives } from '../../theme/tokens/primitives';
import { centred } from '../shapes';

export function ImgurBadge() {
  const styles = useStyles();
  const { icons } = useComponentsContext();
  return (
    <View style={styles.pill}>
      <icons.Imgur size={12} />
      <Text style={styles.text}>IMGUR</Text>
    </View>
  );
}

/**
 * No height is set: the content and padding decide it, so text enlarged by the system's font
 * setting makes the pill taller.
 */
const useStyles = createStyles(({ semantics }) => ({
  pill: {
    ...centred,
    backgroundColor: semantics.badgeBgOverlay,
    borderRadius: primitives.radiusLg,
    flexDirection: 'row',
    gap: primitives.spacingXxs,
    paddingHorizontal: primitives.spacingXs,
    paddingVertical: primitives.spacingXxs,
  },
  text: {
    // The pill is dark in both schemes.
    color: semantics.badgeTextOnAccent,
    fontSize: primitives.typographyFontSizeXs,
    fontWeight: primitives.typographyFontWeightSemiBold,
    lineHeight: primitives.typographyLineHeightTight,
  },
}));
