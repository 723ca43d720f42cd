/*
 * Turns percentages of the window or the screen into lengths, and tells which way the window is
 * turned. Each hook follows its size, so a rotation redraws the view. The functions handed out
 * change only with their length or the rounding, and can therefore serve as dependencies.
 */
import { useCallback, useSyncExternalStore } from 'react';
import { Dimensions, useWindowDimensions } from 'react-native';

function usePercentOf(length: number, rounded?: boolean) {
  return useCallback(
    (percent: number) => {
      const share = (length * percent) / 100;
      return rounded ? Math.round(share) : share;
    },
    [length, rounded],
  );
}

/** Percentages of the window's height and width. */
export function useViewport(rounded?: boolean) {
  const { height, width } = useWindowDimensions();
  return { vh: usePercentOf(height, rounded), vw: usePercentOf(width, rounded) };
}

function subscribeToDimensions(onChange: () => void) {
  const subscription = Dimensions.addEventListener('change', onChange);
  return () => subscription.remove();
}

/** Percentages of the screen's height and width. */
export function useScreenDimensions(rounded?: boolean) {
  // Height and width are read apart because a snapshot is compared by identity, which is
  // dependable for plain numbers.
  const height = useSyncExternalStore(subscribeToDimensions, () => Dimensions.get('screen').height);
  const width = useSyncExternalStore(subscribeToDimensions, () => Dimensions.get('screen').width);
  return { vh: usePercentOf(height, rounded), vw: usePercentOf(width, rounded) };
}

export function useScreenOrientation(): 'landscape' | 'portrait' {
  const { height, width } = useWindowDimensions();
  return width > height ? 'landscape' : 'portrait';
}
