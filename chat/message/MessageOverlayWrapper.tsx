/*
 * Moves one part of a message into the overlay's host during a lift and leaves an empty box of its
 * size in the list. The wrapper registers its view under the target id, so that the lift can find
 * it. When closing begins, the placeholder measures its own position and stores how far it has
 * moved since the lift.
 */
import { type PropsWithChildren, useCallback, useEffect, useRef } from 'react';
import type { View } from 'react-native';
import { Portal } from '../../platform';
import { useMessageContext } from '../root/contexts/MessageContext';
import {
  MessageOverlayTargetProvider,
  useMessageOverlayRuntimeContext,
} from '../root/contexts/MessageOverlayContexts';
import { OVERLAY_HOSTS } from '../root/overlay/hostLayers';
import { measureInWindow, useMeasuringInsets } from '../root/overlay/measureInWindow';
import { setOverlayCloseCorrection } from '../root/overlay/overlayStore';
import { Box } from '../ui/box/Box';

export interface MessageOverlayWrapperProps extends PropsWithChildren {
  /** The wrapper whose id is the channel's `messageOverlayTargetId` is lifted. */
  targetId: string;
  testID?: string;
}

/** Holds the lifted view's place, and tells the overlay where that is by the time the view comes back. */
function Placeholder({ testID }: { testID: string }) {
  const { overlayClosing, overlayTargetRectRef } = useMessageOverlayRuntimeContext();
  const ref = useRef<View>(null);
  const insets = useMeasuringInsets();
  const rect = overlayTargetRectRef.current;

  useEffect(() => {
    // With the view lifted at y 300 and its place now at 260, the correction is -40. A failed
    // measurement is ignored and sets none.
    if (!overlayClosing || !rect) return;
    measureInWindow(ref, insets).then(
      ({ y }) => setOverlayCloseCorrection(y - rect.y),
      () => {},
    );
  }, [insets, overlayClosing, rect]);

  // Without a rectangle the box has no height and takes the full width, as it also does for a
  // measured width of 0.
  return (
    <Box
      collapsable={false}
      ref={ref}
      style={{ height: rect?.h ?? 0, pointerEvents: 'none', width: rect?.w || '100%' }}
      testID={testID}
    />
  );
}

/** Marks the part of a message that a long press lifts, and holds its place in the list meanwhile. */
export function MessageOverlayWrapper({ children, targetId, testID }: MessageOverlayWrapperProps) {
  const { registerMessageOverlayTarget, unregisterMessageOverlayTarget } = useMessageContext();
  const { messageOverlayTargetId, overlayActive } = useMessageOverlayRuntimeContext();
  // Kept stable, because React calls a changed ref callback with null and then with the view,
  // which would unregister and register the target again.
  const register = useCallback(
    (view: View | null) => {
      if (view) registerMessageOverlayTarget({ id: targetId, view });
      else unregisterMessageOverlayTarget(targetId);
    },
    [registerMessageOverlayTarget, targetId, unregisterMessageOverlayTarget],
  );
  // A wrapper that is not the target adds no view of its own.
  if (targetId !== messageOverlayTargetId) return children;

  return (
    <>
      <Portal hostName={overlayActive ? OVERLAY_HOSTS.message : undefined}>
        <Box collapsable={false} ref={register} testID={testID}>
          <MessageOverlayTargetProvider value>{children}</MessageOverlayTargetProvider>
        </Box>
      </Portal>
      {overlayActive && <Placeholder testID={`${testID ?? 'message-overlay-wrapper'}-placeholder`} />}
    </>
  );
}
