import { useEffect, useMemo, useState } from 'react';
import { useSharedValue, withTiming } from 'react-native-reanimated';
import { onBackPress } from '../../platform';
import type { OverlayContextValue } from './contexts/OverlayContext';

export type OverlaySettings = Partial<Pick<OverlayContextValue, 'overlay' | 'style'>>;

/** Holds the open overlay, fades it, and lets the back button close it. The given `overlay` counts at mount only. */
export function useOverlayState(settings?: OverlaySettings | null): OverlayContextValue {
  const [overlay, setOverlay] = useState(settings?.overlay || 'none');
  const style = settings?.style;
  const overlayOpacity = useSharedValue(0);

  useEffect(() => {
    overlayOpacity.set(withTiming(overlay === 'none' ? 0 : 1));
    if (overlay === 'none') return;
    // Registered on opening, so that it is newer than the handlers of the screens below and is asked first.
    return onBackPress(() => {
      setOverlay('none');
      return true;
    });
  }, [overlay, overlayOpacity]);

  return useMemo(() => ({ overlay, overlayOpacity, setOverlay, style }), [overlay, overlayOpacity, style]);
}
