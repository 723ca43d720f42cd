import { useMemo } from 'react';
import { useWindowDimensions } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { getBounds, MARGIN } from './geometry';

export function useOverlayBounds() {
  const { height } = useWindowDimensions();
  const { bottom, top } = useSafeAreaInsets();
  return useMemo(() => getBounds(height, { bottom, top }), [bottom, height, top]);
}

/** How wide an item may be. On a zoomed page the window has less room than it would take. */
export const useMaxItemWidth = () => useWindowDimensions().width - 2 * MARGIN;
