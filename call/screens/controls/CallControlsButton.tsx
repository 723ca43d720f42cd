/*
 * Draws a round, pressable button around an icon. Size, colours and layout come from the props,
 * and the theme fills in what they omit. What the component does not use itself, such as
 * `onPress`, `ref` and `testID`, goes on to `Touchable` unchanged.
 */
import type { PropsWithChildren, Ref } from 'react';
import { type ColorValue, type StyleProp, View, type ViewProps, type ViewStyle } from 'react-native';
import { createStyles } from '../../providers/theme/createStyles';
import { useTheme } from '../../providers/theme/ThemeContext';
import { CENTRED, square } from '../shared/layout';
import { Touchable } from '../shared/Touchable';

export interface CallControlsButtonProps extends PropsWithChildren<Pick<ViewProps, 'onLayout' | 'testID'>> {
  /** What a screen reader says in place of the icon. */
  accessibilityLabel?: string;
  color?: ColorValue;
  disabled?: boolean;
  disabledColor?: ColorValue;
  onPress?: () => void;
  ref?: Ref<View>;
  /** The button's width and height. */
  size?: number;
  style?: { container?: StyleProp<ViewStyle>; svgContainer?: StyleProp<ViewStyle> };
}

/** The round button that every control of a call is made of. Its children are the icon. */
export function CallControlsButton({
  accessibilityLabel,
  children,
  color,
  disabledColor,
  size,
  style,
  ...button
}: CallControlsButtonProps) {
  const { callControlsButton, colors, variants } = useTheme().theme;
  const styles = useStyles();
  // `||` lets 0 fall back too. With the default theme the side is then 44, and the icon's box is
  // 44 / 2 - 5 = 17 wide and high.
  const side = size || variants.roundButtonSizes.lg;
  // A disabled button ignores `color`, even one passed by the caller.
  const backgroundColor = button.disabled
    ? (disabledColor ?? colors.buttonDisabled)
    : (color ?? colors.buttonSecondary);
  // In a style list the later entry wins: the theme's slot overrides the caller's style, which
  // overrides the computed size and colour.
  return (
    <Touchable
      {...button}
      aria-label={accessibilityLabel}
      style={[
        styles.button,
        { backgroundColor, ...square(side) },
        style?.container,
        callControlsButton.container,
      ]}
    >
      <View style={[square(side / 2 - 5), style?.svgContainer, callControlsButton.svgContainer]}>
        {children}
      </View>
    </Touchable>
  );
}

const useStyles = createStyles(({ defaults }) => ({
  button: { ...CENTRED, borderRadius: defaults.borderRadius, elevation: 6 },
}));
