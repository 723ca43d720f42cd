import type { SharedValue } from 'react-native-reanimated';
import { clamp } from '../../../common';

/** The gap between two slides. */
export const MARGIN = 32;

/** A slide is laid out at this many times its size and drawn smaller, so that no zoom has to blow it up. */
export const MAX_ZOOM = 8;

/** How the current slide is zoomed and moved. */
export interface Zoom {
  /** The zoom at which the running pinch began; equal to `scale` at rest. */
  offsetScale: SharedValue<number>;
  scale: SharedValue<number>;
  translateX: SharedValue<number>;
  translateY: SharedValue<number>;
}

/** Where the strip stands while that slide is shown. */
export function stripOffset(index: number, width: number) {
  'worklet';
  return -(width + MARGIN) * index;
}

/** How far a picture reaches beyond each of two opposite edges of the window, and so how far it can be moved. */
export function overhang(drawnLength: number, windowLength: number) {
  'worklet';
  return Math.max(0, (drawnLength - windowLength) / 2);
}

/** Of the background and the bars. They fade while a picture's top edge is pulled down from where it can rest. */
export function fadeOf(drawnHeight: number, translateY: number, windowHeight: number) {
  'worklet';
  if (drawnHeight === windowHeight) return 1;
  return clamp(1 - (translateY - overhang(drawnHeight, windowHeight)) / (windowHeight / 4), 0, 1);
}

interface Size {
  height: number;
  width: number;
}

/** The height of a picture that is fitted into the window; the window's own while its size is unknown. */
export function fittedHeight({ height, width }: Partial<Size>, window: Size) {
  return height && width
    ? Math.min(window.height, Math.floor((height * window.width) / width))
    : window.height;
}
