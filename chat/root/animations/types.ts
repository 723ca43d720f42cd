/*
 * Derives the animation types from Reanimated's own props, so that they keep to what its animated
 * views accept.
 */
import type { AnimatedProps } from 'react-native-reanimated';

type Animated = AnimatedProps<object>;

export type LayoutTransition = Animated['layout'];
export type EntryDirection = 'top' | 'bottom' | 'left' | 'right';

export interface DirectedAnimations {
  entering: Record<EntryDirection, Animated['entering']>;
  exiting: Record<EntryDirection, Animated['exiting']>;
}
