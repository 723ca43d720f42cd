/*
 * Moves its children into a portal host while an overlay closes and leaves a placeholder of the
 * same size where they were. The hook measures the content while an overlay is active and
 * registers the rectangle under the host's name. That registration must exist before the move, as
 * only a host's latest registered view may go there. On unmount the registration is removed.
 */
import { type PropsWithChildren, useEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Portal } from '../../../platform';
import type { OverlayRect } from '../contexts/MessageOverlayContexts';
import { useStableCallback } from '../useStableCallback';
import {
  clearClosingPortalLayout,
  createClosingPortalLayoutRegistrationId,
  setClosingPortalLayout,
  useShouldTeleportToClosingPortal,
} from './closingPortals';
import { useIsTopOverlayHostLayer, useOverlayHostLayerId } from './hostLayers';
import { measureInWindow } from './measureInWindow';
import { useHasActiveId, useIsOverlayClosing } from './overlayStore';

export interface PortalWhileClosingViewProps extends PropsWithChildren {
  portalHostName: string;
  portalName: string;
}

function useClosingPortal(hostName: string) {
  // The function is passed uncalled, so the id is made on mount and stays the same through
  // redraws.
  const [id] = useState(createClosingPortalLayoutRegistrationId);
  const isOnTop = useIsTopOverlayHostLayer(useOverlayHostLayerId());
  // Views below the top layer, or without an active overlay, neither measure nor register.
  const isMeasuring = useHasActiveId() && isOnTop;
  const closing = useIsOverlayClosing();
  const isAway = useShouldTeleportToClosingPortal(hostName, id) && isOnTop;
  const insets = useSafeAreaInsets();
  const container = useRef<View>(null);
  const placeholder = useRef<View>(null);
  // A ref, so a new measurement redraws nothing; the placeholder takes its size from the last
  // value at the redraw that moves the content.
  const rect = useRef<OverlayRect>(undefined);

  const syncPortalLayout = useStableCallback(async () => {
    if (!isMeasuring) return;
    // Content that has moved stands where it was last measured; its placeholder knows where it belongs now.
    const measured = await measureInWindow(isAway ? placeholder : container, insets).catch(() => undefined);
    // The view may have gone while the measurement was awaited. Registering then would come after
    // the cleanup and leave an entry that nobody removes.
    if (!measured || !container.current) return;
    rect.current = measured;
    setClosingPortalLayout(hostName, id, measured);
  });

  // biome-ignore lint/correctness/useExhaustiveDependencies: each of them can move the view without resizing it
  useEffect(() => void syncPortalLayout(), [insets.bottom, closing, isMeasuring]);
  // Kept apart from the measuring effect: a cleanup there would drop the registration whenever the
  // insets or the closing state change, and the content would lose its place.
  useEffect(() => () => clearClosingPortalLayout(hostName, id), [hostName, id]);

  return { container, isAway, placeholder, rect: rect.current, syncPortalLayout };
}

/** Draws its children above the backdrop while an overlay closes, so the returning message slides under them. */
export function PortalWhileClosingView({
  children,
  portalHostName,
  portalName,
}: PortalWhileClosingViewProps) {
  const { container, isAway, placeholder, rect, syncPortalLayout } = useClosingPortal(portalHostName);
  return (
    <>
      <Portal hostName={isAway ? portalHostName : undefined} name={portalName} style={styles.portal}>
        <View collapsable={false} onLayout={syncPortalLayout} ref={container} style={styles.container}>
          {children}
        </View>
      </Portal>
      {isAway && (
        <View
          collapsable={false}
          ref={placeholder}
          style={[styles.placeholder, { height: rect?.h, width: rect?.w || '100%' }]}
          testID={`portal-while-closing-placeholder-${portalName}`}
        />
      )}
    </>
  );
}

/**
 * `box-none` lets touches on the container's empty area through to what lies beneath, while the
 * children still receive theirs. The placeholder takes no touches at all.
 */
const styles = StyleSheet.create({
  portal: { flexShrink: 1 },
  container: { flexShrink: 1, pointerEvents: 'box-none' },
  placeholder: { pointerEvents: 'none' },
});
