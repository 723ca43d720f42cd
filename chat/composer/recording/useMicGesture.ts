import { useMemo } from 'react';
import { Gesture } from 'react-native-gesture-handler';
import { useSharedValue, withSpring } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { clamp } from '../../../common';
import { cancelPress, isRightToLeft } from '../../../platform';
import { useStableCallback } from '../../root/useStableCallback';
import { useMicPositionContext } from '../MicPositionContext';

/** How a hold ended. "lost" is a finger that the system took away, as when it asks for the permission. */
export type HoldEnd = 'cancel' | 'finish' | 'lock' | 'lost';

interface MicGestureOptions {
  cancelDistance: number;
  holdMs: number;
  lockDistance: number;
  onHold: () => void;
  onHoldEnd: (end: HoldEnd) => void;
  /** The finger lifted or wandered off before the hold was long enough. */
  onTap: () => void;
}

const PRESSED_SCALE = 0.8;
const PRESS_SPRING = { mass: 0.5 };

/**
 * One pan does it all. A long press beside it would allow another drift, and could start a recording whose release
 * nobody then hears.
 */
export function useMicGesture({ cancelDistance, holdMs, lockDistance, ...handlers }: MicGestureOptions) {
  const { micPositionX, micPositionY } = useMicPositionContext();
  const scale = useSharedValue(1);
  const isPressed = useSharedValue(false);
  const isHeld = useSharedValue(false);
  const onHold = useStableCallback(handlers.onHold);
  const onHoldEnd = useStableCallback(handlers.onHoldEnd);
  const onTap = useStableCallback(handlers.onTap);

  const gesture = useMemo(() => {
    // From right to left the button stands at the left edge, and cancelling goes the other way.
    const direction = isRightToLeft() ? -1 : 1;
    const X_AXIS_POSITION = -cancelDistance;
    const Y_AXIS_POSITION = -lockDistance;
    return Gesture.Pan()
      .activateAfterLongPress(holdMs)
      .onBegin(() => {
        isPressed.set(true);
        scale.set(withSpring(PRESSED_SCALE, PRESS_SPRING));
      })
      .onStart(() => {
        isHeld.set(true);
        micPositionX.set(0);
        micPositionY.set(0);
        scheduleOnRN(cancelPress);
        scheduleOnRN(onHold);
      })
      .onUpdate(({ translationX, translationY }) => {
        micPositionX.set(clamp(translationX * direction, X_AXIS_POSITION, 0));
        micPositionY.set(clamp(translationY, Y_AXIS_POSITION, 0));
      })
      .onEnd((_event, wasLifted) => {
        let end: HoldEnd = 'finish';
        if (!wasLifted) end = 'lost';
        else if (micPositionX.get() <= X_AXIS_POSITION / 2) end = 'cancel';
        else if (micPositionY.get() <= Y_AXIS_POSITION / 2) end = 'lock';
        micPositionX.set(end === 'finish' ? withSpring(0) : 0);
        micPositionY.set(end === 'finish' ? withSpring(0) : 0);
        scheduleOnRN(onHoldEnd, end);
      })
      .onFinalize(() => {
        if (!isHeld.get()) scheduleOnRN(onTap);
        isHeld.set(false);
        isPressed.set(false);
        scale.set(withSpring(1, PRESS_SPRING));
      });
  }, [
    cancelDistance,
    holdMs,
    isHeld,
    isPressed,
    lockDistance,
    micPositionX,
    micPositionY,
    onHold,
    onHoldEnd,
    onTap,
    scale,
  ]);

  return { gesture, isPressed, scale };
}
