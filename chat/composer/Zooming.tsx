import type { ComponentProps } from 'react';
import Animated from 'react-native-reanimated';
import { transitions } from '../root/animations/transitions';
import { exits } from './exits';

/** Zooms in when it comes and out when it goes. */
export function Zooming(props: ComponentProps<typeof Animated.View>) {
  return <Animated.View entering={transitions.zoomIn200} exiting={exits.zoom} {...props} />;
}
