import type { StyleProp, ViewStyle } from 'react-native';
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
  return (
    <Animated.View style={[style, styles.turning, spinner, { height, width }]}>
      <icons.Loading height={height} startColor={color} stopColor={color} width={width} />
    </Animated.View>
  );
}

Spinner.displayName = 'Spinner{spinner}';

// Declared animations run off the script thread in a browser too, so they stay smooth while a list loads.
const styles = css.create({
  turning: {
    animationDuration: 800,
    animationIterationCount: 'infinite',
    animationName: css.keyframes({
      from: { transform: [{ rotate: '0deg' }] },
      to: { transform: [{ rotate: '360deg' }] },
    }),
    animationTimingFunction: 'linear',
    justifyContent: 'center',
    margin: 5,
  },
});
