/*
 * Draws a dark pill that names where a picture came from, with an icon and the name in capitals.
 * One private component does the drawing, and the exported badges only fix its source, so a change
 * to the pill reaches both.
 */
import { Text, View } from 'react-native';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { createStyles } from '../../theme/createStyles';
import { primitives } from '../../theme/tokens/primitives';
import { centred } from '../shapes';

function SourceBadge({ source }: { source: 'Giphy' | 'Imgur' }) {
  const styles = useStyles();
  // The source is both the key of the icon and the text, so a further source needs an icon
  // registered under exactly that name.
  const Icon = useComponentsContext().icons[source];
  return (
    <View style={styles.pill}>
      <Icon size={12} />
      <Text style={styles.text}>{source.toUpperCase()}</Text>
    </View>
  );
}

export const GiphyBadge = () => <SourceBadge source="Giphy" />;
export const ImgurBadge = () => <SourceBadge source="Imgur" />;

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
