/*
 * Draws a square touch target with an icon centred in it, coloured and sized by the theme, and
 * uses the translated `name` as its accessible label.
 */
import { type ColorValue, type StyleProp, View, type ViewStyle } from 'react-native';
import { useI18n } from '../../providers/i18n/I18nContext';
import type { Icon } from '../../providers/icons/drawIcon';
import { IconWrapper } from '../../providers/icons/IconWrapper';
import { useTheme } from '../../providers/theme/ThemeContext';
import { CENTRED, square } from '../shared/layout';
import { Touchable } from '../shared/Touchable';

interface SquareButtonProps {
  color?: ColorValue;
  Icon: Icon;
  /**
   * Sizes the drawn icon only; the box around it measures `sm` either way, so `md` does not move
   * its surroundings.
   */
  iconSize?: 'sm' | 'md';
  iconStyle?: StyleProp<ViewStyle>;
  /** The key of the spoken name. */
  name: string;
  onPress: () => void;
  style: StyleProp<ViewStyle>;
}

/** The small button of a livestream's bars. */
export function SquareButton({
  color,
  Icon,
  iconSize = 'sm',
  iconStyle,
  name,
  onPress,
  style,
}: SquareButtonProps) {
  const { colors, variants } = useTheme().theme;
  const { t } = useI18n();
  // Stands before `style` in the list below, so what the caller passes wins over the size and the
  // colour set here.
  const look = {
    ...CENTRED,
    ...square(variants.buttonSizes.xs),
    backgroundColor: color ?? colors.buttonSecondary,
  };
  return (
    <Touchable aria-label={t(name)} onPress={onPress} style={[look, style]}>
      <View style={[square(variants.iconSizes.sm), iconStyle]}>
        <IconWrapper>
          <Icon color={colors.iconPrimary} size={variants.iconSizes[iconSize]} />
        </IconWrapper>
      </View>
    </Touchable>
  );
}
