import type { GestureResponderEvent, ViewProps } from 'react-native';
import { Aim } from './Aim';

export const aim = new Aim();

/**
 * For the view that holds a whole app, or all of a kit's in another app: it takes the presses that don't count, so that
 * nothing below hears of them. One may lie in another.
 */
export const aimedPresses: ViewProps = {
  onStartShouldSetResponderCapture: ({ nativeEvent: { pageX, pageY } }: GestureResponderEvent) =>
    !aim.take({ at: performance.now(), x: pageX, y: pageY }),
};
