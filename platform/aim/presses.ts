import type { GestureResponderEvent, ViewProps } from 'react-native';
import { Aim } from './Aim';

export const aim = new Aim();

/** For the view that holds the whole app: it takes the presses that don't count, so that nothing below hears of them. */
export const aimedPresses: ViewProps = {
  onStartShouldSetResponderCapture: ({ nativeEvent: { pageX, pageY } }: GestureResponderEvent) =>
    !aim.take({ at: performance.now(), x: pageX, y: pageY }),
};
