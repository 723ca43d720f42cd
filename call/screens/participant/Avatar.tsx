/*
 * Draws a round picture of a participant. An image wins when there is one; otherwise the text
 * shows initials made from the name, or from the user id, and a question mark when neither is
 * known. Every measure is derived from `size`, and the theme and then the caller can restyle each
 * part.
 */
import {
  Image,
  type ImageStyle,
  type StyleProp,
  Text,
  type TextStyle,
  View,
  type ViewStyle,
} from 'react-native';
import { getInitialsOfName } from '../../providers/names/names';
import { ComponentTestIds, ImageTestIds } from '../../providers/testIds';
import { createStyles } from '../../providers/theme/createStyles';
import { common, square } from '../shared/layout';

export interface AvatarProps {
  participant: { image?: string; name?: string; userId?: string };
  /** The circle's diameter. */
  size?: number;
  /**
   * Applied last in every style array, so these win over both the theme and the values derived
   * from `size`.
   */
  style?: { container?: StyleProp<ViewStyle>; image?: StyleProp<ImageStyle>; text?: StyleProp<TextStyle> };
}

/** A participant's picture in a circle, or their initials. */
export function Avatar({ participant: { image, name, userId }, size = 100, style }: AvatarProps) {
  const styles = useStyles();
  // `||` skips an empty name as well as a missing one, so initials are never asked for an empty
  // text.
  const known = name || userId;
  return (
    <View
      style={[{ ...square(size), borderRadius: size / 2 }, styles.container, style?.container]}
      testID={ComponentTestIds.PARTICIPANT_AVATAR}
    >
      {image ? (
        <Image
          source={{ uri: image }}
          style={[common.fill, styles.image, style?.image]}
          testID={ImageTestIds.AVATAR}
        />
      ) : (
        <Text numberOfLines={1} style={[{ fontSize: size / 2 }, styles.text, style?.text]}>
          {known ? getInitialsOfName(known) : '?'}
        </Text>
      )}
    </View>
  );
}

/**
 * These styles stand after the sized ones. At the default size of 100 the circle gets a radius of
 * 50 and the text a font size of 50, unless the theme sets its own value.
 */
const useStyles = createStyles(({ avatar, colors, typefaces }) => ({
  container: {
    backgroundColor: colors.primary,
    justifyContent: 'center',
    overflow: 'hidden',
    ...avatar.container,
  },
  image: avatar.image,
  text: { color: colors.textPrimary, textAlign: 'center', ...typefaces.heading6, ...avatar.text },
}));
