import type { PropsWithChildren } from 'react';
import type { Insets, StyleProp, ViewStyle } from 'react-native';
import { makeMutable, type SharedValue, withSpring } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { isRightToLeft } from '../../../platform';

/** How far a message must be drawn aside for its action. */
export const SWIPABLE_THRESHOLD = 25;
/** How far a finger moves before its way is judged. */
const MINIMUM_DISTANCE = 8;
const SPRING_BACK = { dampingRatio: 1, duration: 500, overshootClamping: true };

/** Both keep their identity. */
export interface SwipeListeners {
  onSwipe: () => void;
  /** Gets the distance of the swipe as it begins, and nothing once the row is at rest again. */
  onMotion: (translateX?: SharedValue<number>) => void;
}

export interface SwipeAreaProps extends PropsWithChildren<SwipeListeners> {
  enabled: boolean;
  hitSlop?: Insets;
  style: StyleProp<ViewStyle>;
}

/** What a finger that went this far from its touch-down means to do. */
export function judgeMovement(x: number, y: number): 'scroll' | 'swipe' | 'undecided' {
  'worklet';
  if (Math.max(Math.abs(x), Math.abs(y)) <= MINIMUM_DISTANCE) return 'undecided';
  return Math.abs(x) > Math.abs(y) ? 'swipe' : 'scroll';
}

/** The steps of a row's swipes. On the phone they run on the interface thread. */
export function createSwipeMotion({ onMotion, onSwipe }: SwipeListeners) {
  const translateX = makeMutable(0);
  const direction = isRightToLeft() ? -1 : 1;
  const show = () => onMotion(translateX);
  const hide = () => onMotion(undefined);

  const start = () => {
    'worklet';
    translateX.set(0);
    scheduleOnRN(show);
  };
  const move = (translation: number) => {
    'worklet';
    if (translation * direction > 0) translateX.set(translation * direction);
  };
  /** A swipe that turned into scrolling, or that the system took away, was not released. */
  const end = (wasReleased: boolean) => {
    'worklet';
    if (wasReleased && translateX.get() >= SWIPABLE_THRESHOLD) scheduleOnRN(onSwipe);
    translateX.set(
      withSpring(0, SPRING_BACK, (finished) => {
        if (finished) scheduleOnRN(hide);
      }),
    );
  };
  return { end, move, start };
}

export type SwipeMotion = ReturnType<typeof createSwipeMotion>;
