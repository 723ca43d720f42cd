import {
  FadeInDown,
  FadeInLeft,
  FadeInRight,
  FadeInUp,
  FadeOutDown,
  FadeOutLeft,
  FadeOutRight,
  FadeOutUp,
} from 'react-native-reanimated';
import type { DirectedAnimations } from './types';

/** In a browser the runtime takes a view out of the flow after keyframes of our own, so its short fades stand in. */
export function boundedZoom(duration: number): DirectedAnimations {
  return {
    entering: {
      top: FadeInUp.duration(duration),
      bottom: FadeInDown.duration(duration),
      left: FadeInLeft.duration(duration),
      right: FadeInRight.duration(duration),
    },
    exiting: {
      top: FadeOutUp.duration(duration),
      bottom: FadeOutDown.duration(duration),
      left: FadeOutLeft.duration(duration),
      right: FadeOutRight.duration(duration),
    },
  };
}
