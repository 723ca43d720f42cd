/*
 * Recognises sideways pans with the gesture handler and feeds them to the steps of
 * `createSwipeMotion`. Activation is manual: each touch move is compared with the touch-down point
 * and activates the gesture, fails it, or leaves it pending while undecided.
 */
import { useMemo } from 'react';
import { Dimensions, View } from 'react-native';
import { Gesture, GestureDetector } from 'react-native-gesture-handler';
import { makeMutable } from 'react-native-reanimated';
import { createSwipeMotion, judgeMovement, type SwipeAreaProps } from './swipeMotion';

function acrossTheScreen() {
  const { width } = Dimensions.get('window');
  return { left: width, right: width };
}

/** Takes sideways drags, and leaves all others to the list. */
export function SwipeArea({ children, enabled, hitSlop, onMotion, onSwipe, style }: SwipeAreaProps) {
  const reach = useMemo(() => hitSlop ?? acrossTheScreen(), [hitSlop]);
  // Starting a swipe makes the wrapper render, so these inputs must keep their identity; otherwise
  // the gesture and its shared distance would be replaced in the middle of a drag.
  const gesture = useMemo(() => {
    const { end, move, start } = createSwipeMotion({ onMotion, onSwipe });
    const touchStart = makeMutable({ x: 0, y: 0 });
    return Gesture.Pan()
      .enabled(enabled)
      .hitSlop(reach)
      .manualActivation(true)
      .onBegin(({ x, y }) => touchStart.set({ x, y }))
      .onTouchesMove(({ changedTouches: [touch] }, state) => {
        const { x, y } = touchStart.get();
        // A move of 12 across and 5 down is a swipe; an event without a changed touch gives up.
        const intent = touch ? judgeMovement(touch.x - x, touch.y - y) : 'scroll';
        if (intent === 'swipe') state.activate();
        else if (intent === 'scroll') state.fail();
      })
      .onStart(() => start())
      .onUpdate(({ translationX }) => move(translationX))
      .onEnd((_event, wasReleased) => end(wasReleased));
  }, [enabled, onMotion, onSwipe, reach]);

  return (
    <GestureDetector gesture={gesture}>
      <View hitSlop={reach} style={style}>
        {children}
      </View>
    </GestureDetector>
  );
}
