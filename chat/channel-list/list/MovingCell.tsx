import type { CellRendererProps, ViewProps } from 'react-native';
import Animated from 'react-native-reanimated';
import { transitions } from '../../root/animations/transitions';

/** A cell that slides to its new place when the order of the list changes. */
export function MovingCell({
  children,
  onFocusCapture,
  onLayout,
  style,
}: Partial<CellRendererProps<unknown>>) {
  const handlers = { onFocusCapture, onLayout } as ViewProps;
  return (
    <Animated.View {...handlers} layout={transitions.layout200} style={style}>
      {children}
    </Animated.View>
  );
}
