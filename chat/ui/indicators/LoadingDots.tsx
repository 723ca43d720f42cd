import { useState } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import Animated, { css } from 'react-native-reanimated';
import { useTheme } from '../../theme/ThemeContext';
import { square } from '../shapes';

const WAVE = css.keyframes({ '0%': { opacity: 1 }, '50%': { opacity: 0 }, '100%': { opacity: 1 } });

export interface LoadingDotProps {
  diameter?: number;
  /** The period of the wave in milliseconds. */
  duration?: number;
  /** How many milliseconds into its wave the dot starts. */
  offset?: number;
  style?: StyleProp<ViewStyle>;
}

export function LoadingDot({ diameter = 5, duration = 1500, offset = 0, style }: LoadingDotProps) {
  const { loadingDots, semantics } = useTheme().theme;
  // Timed once: a running wave would jump.
  const [wave] = useState({
    animationDelay: -offset,
    animationDuration: duration,
    animationIterationCount: 'infinite',
    animationName: WAVE,
    animationTimingFunction: 'linear',
  } as const);
  const dot = { backgroundColor: semantics.chatTextTypingIndicator, borderRadius: diameter / 2 };
  // A declared animation beats every style, wherever it stands in the list.
  const isStill = StyleSheet.flatten(loadingDots.loadingDot)?.opacity !== undefined;
  return <Animated.View style={[square(diameter), dot, style, !isStill && wave, loadingDots.loadingDot]} />;
}

export interface LoadingDotsProps extends Omit<LoadingDotProps, 'offset'> {
  numberOfDots?: number;
  /** The gap between two dots. Without one, or with 0, the theme's. */
  spacing?: number;
}

/** A pulse that runs from the first dot to the last. */
export function LoadingDots({
  diameter,
  duration = 1500,
  numberOfDots = 3,
  spacing,
  style,
}: LoadingDotsProps) {
  const { loadingDots } = useTheme().theme;
  const margin = (spacing || loadingDots.spacing) / 2;
  const dots = Array.from({ length: numberOfDots }, (_, index) => index);

  return (
    <View aria-hidden style={[{ flexDirection: 'row' }, loadingDots.container, style]}>
      {dots.map((dot) => (
        <LoadingDot
          diameter={diameter}
          duration={duration}
          key={dot}
          offset={duration - (duration / numberOfDots) * (dot + 1)}
          style={{
            marginEnd: dot === 0 || dot < numberOfDots - 1 ? margin : 0,
            marginStart: dot > 0 ? margin : 0,
          }}
        />
      ))}
    </View>
  );
}
