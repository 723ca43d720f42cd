import type { PropsWithChildren } from 'react';
import { type PointerEvent, View } from 'react-native';
import { Gesture, GestureDetector, type PanGesture } from 'react-native-gesture-handler';
import { clamp } from '../../../common';

/** Less than a message needs to begin its swipe, so that the bar inside it wins. */
const SIDEWAYS = 4;
const UP_OR_DOWN = 10;

/** A pan of one finger along a bar. Upward and downward drags are left to the list around it. */
export const scrubGesture = () =>
  Gesture.Pan().maxPointers(1).activeOffsetX([-SIDEWAYS, SIDEWAYS]).failOffsetY([-UP_OR_DOWN, UP_OR_DOWN]);

export function clampProgress(progress: number) {
  'worklet';
  return clamp(progress || 0, 0, 1);
}

// In a browser a message's swipe listens to the pointer itself, and would follow the same drag.
const keepPointer = (event: PointerEvent) => event.stopPropagation();

interface ScrubAreaProps extends PropsWithChildren {
  gesture: PanGesture;
  /** How far beside, and how far above and below the bar a finger may come down. */
  reach: { x: number; y: number };
}

/** The reach is a padding that takes no room, because a browser knows no hit slop. */
export function ScrubArea({ children, gesture, reach: { x, y } }: ScrubAreaProps) {
  return (
    <GestureDetector gesture={gesture} touchAction="pan-y">
      <View
        collapsable={false}
        onPointerDown={keepPointer}
        style={{ marginHorizontal: -x, marginVertical: -y, paddingHorizontal: x, paddingVertical: y }}
      >
        {children}
      </View>
    </GestureDetector>
  );
}
