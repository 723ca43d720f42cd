import type { LayoutChangeEvent } from 'react-native';
import { type SharedValue, useAnimatedStyle, useSharedValue } from 'react-native-reanimated';
import { clamp } from '../../../../common';
import { Button, type ButtonProps } from '../../../ui/button/Button';

export interface GalleryBarProps {
  opacity: SharedValue<number>;
  /** At 1 the bar is in its place, at 0 just outside the window. */
  visible: SharedValue<number>;
}

/** Fades a bar, and slides it out by its own height. */
export function useBarMotion({ opacity, visible }: GalleryBarProps, edge: 'bottom' | 'top') {
  const height = useSharedValue(200);
  const outwards = edge === 'top' ? -1 : 1;
  const motion = useAnimatedStyle(() => ({
    opacity: opacity.get(),
    transform: [{ translateY: outwards * height.get() * (1 - clamp(visible.get(), 0, 1)) }],
  }));
  return { motion, onLayout: ({ nativeEvent }: LayoutChangeEvent) => height.set(nativeEvent.layout.height) };
}

export function BarButton(props: Omit<ButtonProps, 'type' | 'variant'>) {
  return <Button iconOnly size="md" type="ghost" variant="secondary" {...props} />;
}
