import { useMemo } from 'react';
import { useWindowDimensions } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { getBounds } from './geometry';

export function useOverlayBounds() {
  const { height } = useWindowDimensions();
  const { bottom, top } = useSafeAreaInsets();
  return useMemo(() => getBounds(height, { bottom, top }), [bottom, height, top]);
}
