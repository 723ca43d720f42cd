import type { CellRendererProps, ViewProps } from 'react-native';
import Animated from 'react-native-reanimated';
import { useUnseen } from '../../../platform';
import { transitions } from '../../root/animations/transitions';

/** A cell that slides to its new place when the order of the list changes. */
export function MovingCell({
  children,
  index,
  onFocusCapture,
  onLayout,
  style,
}: Partial<CellRendererProps<unknown>>) {
  const handlers = { onFocusCapture, onLayout } as ViewProps;
  const pointerEvents = useUnseen(index) ? 'none' : 'auto';
  return (
    <Animated.View {...handlers} layout={transitions.layout200} style={[style, { pointerEvents }]}>
      {children}
    </Animated.View>
  );
}
