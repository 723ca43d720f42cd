import { type StyleProp, StyleSheet, type ViewStyle } from 'react-native';
import Animated, { css } from 'react-native-reanimated';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { useTheme } from '../../theme/ThemeContext';

export interface SpinnerProps {
  height?: number;
  style?: StyleProp<ViewStyle>;
  width?: number;
}

export function Spinner({ height = 16, style, width = 16 }: SpinnerProps) {
  const { semantics, spinner } = useTheme().theme;
  const { icons } = useComponentsContext();
  const color = semantics.accentPrimary;
  // A declared animation beats every style, wherever it stands in the list.
  const isStill = StyleSheet.flatten(spinner)?.transform !== undefined;
  return (
    <Animated.View style={[style, styles.box, !isStill && styles.turning, spinner, { height, width }]}>
      <icons.Loading height={height} startColor={color} stopColor={color} width={width} />
    </Animated.View>
  );
}

Spinner.displayName = 'Spinner{spinner}';

// Declared animations run off the script thread in a browser too, so they stay smooth while a list loads.
const styles = css.create({
  box: { justifyContent: 'center', margin: 5 },
  turning: {
    animationDuration: 800,
    animationIterationCount: 'infinite',
    animationName: css.keyframes({
      from: { transform: [{ rotate: '0deg' }] },
      to: { transform: [{ rotate: '360deg' }] },
    }),
    animationTimingFunction: 'linear',
  },
});
