/*
 * Draws a ring as two SVG circles, a full track with an arc over it. ringOf works out the geometry
 * for both from the props. With a known progress the arc grows to its share through Reanimated;
 * without one, an arc of fixed length spins with its container.
 */
import { type PropsWithChildren, useEffect } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import Animated, { Easing, useAnimatedProps, useSharedValue, withTiming } from 'react-native-reanimated';
import Svg, { Circle } from 'react-native-svg';
import { clamp } from '../../../common';
import { square } from '../../ui/shapes';

export interface CircularProgressIndicatorProps {
  /** Fills the disc inside the ring. */
  backgroundColor: string;
  filledColor: string;
  /** Percent. Without it the ring spins. */
  progress?: number;
  size?: number;
  strokeWidth?: number;
  style?: StyleProp<ViewStyle>;
  testID?: string;
  unfilledColor: string;
}

type Ring = ReturnType<typeof ringOf>;

const FILL = { duration: 1200, easing: Easing.out(Easing.cubic) };
/**
 * The part of the ring that the spinning arc covers; the gap takes the other 0.78.
 */
const BUSY_SHARE = 0.22;
const SPIN = {
  animationDuration: 900,
  animationIterationCount: 'infinite',
  animationName: { from: { transform: [{ rotate: '0deg' }] }, to: { transform: [{ rotate: '360deg' }] } },
  animationTimingFunction: 'linear',
} as const;

const AnimatedCircle = Animated.createAnimatedComponent(Circle);

/**
 * A stroke is drawn half inside and half outside its radius, so the radius gives up half the
 * stroke width to stay within the box. Size 16 with stroke 2 gives radius 7 and a length of about
 * 43.98. The arc is turned by -90 degrees because a circle's outline starts at three o'clock, and
 * the filling should start at the top.
 */
function ringOf({ size = 16, strokeWidth = 2, ...colors }: CircularProgressIndicatorProps) {
  const centre = size / 2;
  const circle = { cx: centre, cy: centre, r: centre - strokeWidth / 2, strokeWidth };
  return {
    size,
    length: 2 * Math.PI * circle.r,
    track: { ...circle, fill: colors.backgroundColor, stroke: colors.unfilledColor },
    arc: {
      ...circle,
      fill: 'none',
      stroke: colors.filledColor,
      strokeLinecap: 'round' as const,
      transform: `rotate(-90 ${centre} ${centre})`,
    },
  };
}

export function CircularProgressIndicator(props: CircularProgressIndicatorProps) {
  const { progress, style, testID } = props;
  const ring = ringOf(props);

  // Zero is a real progress and draws an empty ring, so the test is for undefined and NaN and not
  // for a falsy value.
  if (progress === undefined || Number.isNaN(progress)) {
    return (
      <Animated.View style={[square(ring.size), style, SPIN]} testID={testID}>
        <Track ring={ring}>
          <Circle
            {...ring.arc}
            strokeDasharray={[BUSY_SHARE * ring.length, (1 - BUSY_SHARE) * ring.length]}
          />
        </Track>
      </Animated.View>
    );
  }
  // A progress of 150 becomes a share of 1, and -5 becomes 0.
  return (
    <Track ring={ring} style={style} testID={testID}>
      <FillingArc ring={ring} share={clamp(progress, 0, 100) / 100} />
    </Track>
  );
}

type TrackProps = PropsWithChildren<
  Pick<CircularProgressIndicatorProps, 'style' | 'testID'> & { ring: Ring }
>;

function Track({ children, ring: { size, track }, ...props }: TrackProps) {
  return (
    <Svg height={size} viewBox={`0 0 ${size} ${size}`} width={size} {...props}>
      <Circle {...track} />
      {children}
    </Svg>
  );
}

/**
 * One dash as long as the whole ring is shifted back by the part still to come. At a share of 0.4
 * and length 43.98 the offset settles at about 26.39.
 */
function FillingArc({ ring: { arc, length }, share }: { ring: Ring; share: number }) {
  const filled = useSharedValue(0);
  // Starts from zero on mount; a later share continues from the value reached so far.
  useEffect(() => filled.set(withTiming(share, FILL)), [filled, share]);
  const animatedProps = useAnimatedProps(() => ({ strokeDashoffset: length * (1 - filled.value) }));
  return <AnimatedCircle {...arc} animatedProps={animatedProps} strokeDasharray={[length, length]} />;
}
