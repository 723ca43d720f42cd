import { type RefObject, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { useWindowDimensions, type View } from 'react-native';
import { holdMenu, onBackPress } from '../../../platform';
import { useA11yLabel } from '../../root/accessibility/useA11yLabel';
import { useAnnounceOnShow } from '../../root/accessibility/useAnnounceOnShow';
import type { OverlayRect } from '../../root/contexts/MessageOverlayContexts';
import { registerOverlayHostLayer, useIsTopOverlayHostLayer } from '../../root/overlay/hostLayers';
import { measureInWindow, useMeasuringInsets } from '../../root/overlay/measureInWindow';
import { closeOverlay, finalizeCloseOverlay, useOverlayController } from '../../root/overlay/overlayStore';
import type { Phase } from './useLiftMotion';

function usePhase(isOnTop: boolean): Phase {
  const { closing, id } = useOverlayController();
  if (!isOnTop || id === undefined) return 'idle';
  return closing ? 'closing' : 'open';
}

/** The layer's own rectangle: it need not begin at the window's corner. */
function useFrame(layer: RefObject<View | null>) {
  const { height, width } = useWindowDimensions();
  const [measured, setMeasured] = useState<OverlayRect>();
  const insets = useMeasuringInsets();
  const measureFrame = () => measureInWindow(layer, insets).then(setMeasured, () => {});
  return { frame: measured ?? { h: height, w: width, x: 0, y: 0 }, measureFrame };
}

/**
 * A turned phone or a resized window lays the message out anew, so its rectangle is worthless. The width tells
 * of both; the window's shape would also change when a small phone's keyboard goes down for the overlay.
 */
function useEndOnNewWidth(isOnTop: boolean) {
  const { width } = useWindowDimensions();
  const lastWidth = useRef(width);
  useEffect(() => {
    if (isOnTop && width !== lastWidth.current) finalizeCloseOverlay();
    lastWidth.current = width;
  }, [isOnTop, width]);
}

function closeOnBack() {
  closeOverlay();
  return true;
}

export function useHostLayer(hostLayerId: string) {
  const layer = useRef<View>(null);
  const isOnTop = useIsTopOverlayHostLayer(hostLayerId);
  const phase = usePhase(isOnTop);
  const isActive = phase !== 'idle';
  const hint = useA11yLabel('common.messageOverlay.swipeHint.accessibilityLabel');

  useLayoutEffect(() => registerOverlayHostLayer(hostLayerId), [hostLayerId]);
  useEffect(() => (phase === 'open' && layer.current ? holdMenu(layer.current) : undefined), [phase]);
  useEffect(() => (isActive ? onBackPress(closeOnBack) : undefined), [isActive]);
  useEndOnNewWidth(isOnTop);
  useAnnounceOnShow(isActive, hint);

  return { ...useFrame(layer), hostSuffix: isOnTop ? '' : `:${hostLayerId}`, layer, phase };
}
