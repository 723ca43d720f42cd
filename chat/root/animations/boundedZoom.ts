/*
 * Builds entering and exiting keyframes for four sides, in which a view fades, scales and moves
 * between its place and a point 24 away.
 */
import { Keyframe } from 'react-native-reanimated';
import type { DirectedAnimations } from './types';

const TRAVEL = 24;

/**
 * Both poses share this shape, so the keyframes have the same transforms in the same order to
 * interpolate between.
 */
const pose = (opacity: number, translateX: number, translateY: number, scale: number) => ({
  opacity,
  transform: [{ translateX }, { translateY }, { scale }],
});
const shown = () => pose(1, 0, 0, 1);
const away = (x: number, y: number) => pose(0, x, y, 0.8);

function byDirection<Animation>(make: (x: number, y: number) => Animation) {
  // Y grows downwards, so `top` gets (0, -24) and lies above.
  return { top: make(0, -TRAVEL), bottom: make(0, TRAVEL), left: make(-TRAVEL, 0), right: make(TRAVEL, 0) };
}

/** Zooms that travel a short way only, where the runtime's own cross the whole window. */
export function boundedZoom(duration: number): DirectedAnimations {
  return {
    entering: byDirection((x, y) => new Keyframe({ 0: away(x, y), 100: shown() }).duration(duration)),
    exiting: byDirection((x, y) => new Keyframe({ 0: shown(), 100: away(x, y) }).duration(duration)),
  };
}
