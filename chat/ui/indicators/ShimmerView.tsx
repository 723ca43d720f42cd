/*
 * Draws a coloured surface with a band of light that sweeps across it without end. The outer view
 * paints the base colour and clips, while an animated layer inside carries the band as an SVG
 * gradient behind a mask. Children are drawn after the band and so lie over it.
 */
import { useId } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { css, useReducedMotion } from 'react-native-reanimated';
import Svg, { Defs, LinearGradient, Mask, Rect, Stop } from 'react-native-svg';
import type { NativeShimmerViewProps } from '../../root/native/types';

function Highlight({ color, duration }: { color: string; duration: number }) {
  // Gradient and mask are found by id, so each highlight needs ids of its own when several stand
  // on one page.
  const id = useId();
  return (
    <Animated.View style={[styles.sweep, { animationDuration: duration }]}>
      <Svg height="100%" width="100%">
        <Defs>
          {/* The phone drops the alpha of a stop's colour, so the colour is painted whole and a mask fades it. */}
          <LinearGradient id={`${id}fade`} x1="0" x2="1" y1="0" y2="0">
            <Stop offset="0" stopColor="white" stopOpacity={0} />
            <Stop offset="0.5" stopColor="white" stopOpacity={1} />
            <Stop offset="1" stopColor="white" stopOpacity={0} />
          </LinearGradient>
          <Mask id={`${id}mask`}>
            <Rect fill={`url(#${id}fade)`} height="100%" width="100%" />
          </Mask>
        </Defs>
        <Rect fill={color} height="100%" mask={`url(#${id}mask)`} width="100%" />
      </Svg>
    </Animated.View>
  );
}

/** The shimmer that the adapters register as `NativeShimmerView`, on the phone and in the browser. */
export function ShimmerView({
  baseColor,
  children,
  duration = 1000,
  enabled = true,
  gradientColor,
  style,
  ...view
}: NativeShimmerViewProps) {
  // The hook stands first: behind `!enabled` it would be skipped on some renders, which breaks the
  // order of hooks.
  const isStill = useReducedMotion() || !enabled;
  return (
    <View {...view} style={[{ backgroundColor: baseColor, overflow: 'hidden' }, style]}>
      {!isStill && gradientColor ? <Highlight color={gradientColor} duration={duration} /> : null}
      {children}
    </View>
  );
}

/**
 * The percentages refer to the layer's own width. On a surface of 200 points it travels from -200
 * to 200, so it starts and ends out of sight and the jump back is not seen. Halfway through, the
 * brightest part is at the centre.
 */
const styles = css.create({
  sweep: {
    ...StyleSheet.absoluteFill,
    animationIterationCount: 'infinite',
    animationName: css.keyframes({
      from: { transform: [{ translateX: '-100%' }] },
      to: { transform: [{ translateX: '100%' }] },
    }),
    animationTimingFunction: 'linear',
  },
});
