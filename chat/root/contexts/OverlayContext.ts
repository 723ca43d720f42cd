import { useContext } from 'react';
import { makeMutable, type SharedValue } from 'react-native-reanimated';
import type { ThemeStyle } from '../../theme/defaultTheme';
import { createScopedContext } from './scopedContext';

export type Overlay = 'none' | 'gallery';

export interface OverlayContextValue {
  /** The full-screen overlay that is open. */
  overlay: Overlay;
  /** From 0, nothing open, to 1, fully shown. */
  overlayOpacity: SharedValue<number>;
  setOverlay: (overlay: Overlay) => void;
  /** The theme overrides that the overlay root was given. */
  style?: ThemeStyle | null;
}

export const OverlayContext = createScopedContext<OverlayContextValue>('OverlayContext', {
  overlay: 'none',
  overlayOpacity: makeMutable(0),
  setOverlay: () => {},
});
export const useOverlayContext = () => useContext(OverlayContext);
