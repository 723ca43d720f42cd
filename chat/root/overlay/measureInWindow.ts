import { type RefObject, use } from 'react';
import { Dimensions, type View } from 'react-native';
import { SafeAreaInsetsContext } from 'react-native-safe-area-context';
import { windowOrigin } from '../../../platform';
import type { OverlayRect } from '../contexts/MessageOverlayContexts';

/** A phone now and then answers with an empty rectangle, or with one that lies screens away. */
export function isMeasuredRectBogus(x: number, y: number, w: number, h: number) {
  if (![x, y, w, h].every(Number.isFinite) || w <= 0 || h <= 0) return true;
  const { height, width } = Dimensions.get('screen');
  if (width <= 0 || height <= 0) return false;
  return Math.abs(x) > 2 * width || Math.abs(y) > 2 * height;
}

export interface MeasuringInsets {
  top: number;
}

const NO_INSETS = { top: 0 };

/** The insets for `measureInWindow`. Where it has no use for them, a row is spared a redraw when they change. */
export const useMeasuringInsets = (): MeasuringInsets =>
  (windowOrigin.isBelowTopInset && use(SafeAreaInsetsContext)) || NO_INSETS;

/** The view's rectangle, counted from the window's top edge also where the phone counts from below the status bar. */
export function measureInWindow(
  { current: view }: RefObject<View | null>,
  insets: MeasuringInsets,
): Promise<OverlayRect> {
  return new Promise((resolve, reject) => {
    if (!view)
      return reject(new Error('The native handle could not be found while invoking measureInWindow.'));
    // A browser answers this at once, and the toolkit's own way only after a timer.
    const { height, width, x, y } = view.getBoundingClientRect();
    const canMeasureAgain = typeof view.measure === 'function';
    if (!canMeasureAgain || !isMeasuredRectBogus(x, y, width, height))
      return resolve({ h: height, w: width, x, y: windowOrigin.isBelowTopInset ? y + insets.top : y });
    view.measure((_x, _y, w, h, pageX, pageY) => resolve({ h, w, x: pageX, y: pageY }));
  });
}
