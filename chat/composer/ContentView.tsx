import type { ComponentProps } from 'react';
import Animated from 'react-native-reanimated';
import { useAnimationsContext } from '../root/animations/AnimationsContext';

/** A part of the composer whose changes of size and place are animated, unless the app has switched that off. */
export function ContentView(props: ComponentProps<typeof Animated.View>) {
  return <Animated.View layout={useAnimationsContext().transitions.composerContent.layout} {...props} />;
}
