import { type PropsWithChildren, useMemo } from 'react';
import { Gesture, GestureDetector } from 'react-native-gesture-handler';
import Animated, { useAnimatedStyle, useSharedValue, withSpring } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { clamp } from '../../../common';
import { cancelPress, isRightToLeft } from '../../../platform';
import { useMeasuredSize } from '../shared/layout';
import { FloatingViewAlignment, getClosestSnapAlignment, getSnapAlignments } from './snapping';

const INTO_CORNER = { duration: 300, dampingRatio: 0.9 };

export const floatingChildViewContainerStyle = { alignSelf: 'flex-start' } as const;

/** A corner as the share of the free width and height that lies before it. */
const SHARES = getSnapAlignments({
  floatingViewDimensions: { width: 0, height: 0 },
  rootContainerDimensions: { width: 1, height: 1 },
});

interface DraggableFloatingViewProps extends PropsWithChildren {
  containerHeight: number;
  containerWidth: number;
  initialAlignment: FloatingViewAlignment;
}

/** Lets its child be dragged about, and puts it into the nearest corner afterwards. */
export function DraggableFloatingView({
  children,
  containerHeight,
  containerWidth,
  initialAlignment,
}: DraggableFloatingViewProps) {
  const [size, onLayout] = useMeasuredSize();
  // Held as shares, the child is in its corner before it is measured and stays there when a size changes.
  const across = useSharedValue(SHARES[initialAlignment].x);
  const down = useSharedValue(SHARES[initialAlignment].y);
  // As everything else, the corners change sides in a layout from right to left.
  const sign = isRightToLeft() ? -1 : 1;

  const pan = useMemo(() => {
    const snapAlignments = getSnapAlignments({
      floatingViewDimensions: size ?? { width: 0, height: 0 },
      rootContainerDimensions: { width: containerWidth, height: containerHeight },
    });
    const free = snapAlignments[FloatingViewAlignment.bottomRight];
    return Gesture.Pan()
      .onStart(() => scheduleOnRN(cancelPress))
      .onChange(({ changeX, changeY }) => {
        across.value = clamp(across.value + (sign * changeX) / Math.max(1, free.x), 0, 1);
        down.value = clamp(down.value + changeY / Math.max(1, free.y), 0, 1);
      })
      .onEnd(() => {
        const position = { x: across.value * free.x, y: down.value * free.y };
        const corner = SHARES[getClosestSnapAlignment({ position, snapAlignments })];
        across.value = withSpring(corner.x, INTO_CORNER);
        down.value = withSpring(corner.y, INTO_CORNER);
      });
  }, [across, containerHeight, containerWidth, down, sign, size]);

  const placed = useAnimatedStyle(() => ({
    transform: [
      { translateX: sign * across.value * containerWidth },
      { translateX: `${-sign * across.value * 100}%` },
      { translateY: down.value * containerHeight },
      { translateY: `${-down.value * 100}%` },
    ],
  }));

  return (
    <GestureDetector gesture={pan}>
      <Animated.View onLayout={onLayout} style={[floatingChildViewContainerStyle, placed]}>
        {children}
      </Animated.View>
    </GestureDetector>
  );
}
