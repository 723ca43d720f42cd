import { I18nManager } from 'react-native';
import type { OverlayRect } from '../../root/contexts/MessageOverlayContexts';

// A phone that lays out right to left takes `left` for the right side. A browser never does.
const swapsSides = I18nManager.isRTL;

/** The style that puts a child of the layer, whose own rectangle is `frame`, at a rectangle of the window. */
export function placeInFrame(rect: OverlayRect | undefined, frame: OverlayRect) {
  'worklet';
  if (!rect) return { height: 0, left: 0, top: 0, width: 0 };
  const x = rect.x - frame.x;
  return {
    height: rect.h,
    left: swapsSides ? frame.w - x - rect.w : x,
    top: rect.y - frame.y,
    width: rect.w,
  };
}
