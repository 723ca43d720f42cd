import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useContentFrame } from '../../platform';

/** The window's width less the left and right safe-area insets, unless a width is given. */
export function useWindowContentWidth(width?: number): number {
  const frame = useContentFrame();
  const { left, right } = useSafeAreaInsets();
  return width ?? frame.width - left - right;
}
