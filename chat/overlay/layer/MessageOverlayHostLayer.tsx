import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { useAnimatedStyle } from 'react-native-reanimated';
import { aimedPresses, coverWindow } from '../../../platform';
import { useA11yLabel } from '../../root/accessibility/useA11yLabel';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { closeOverlay } from '../../root/overlay/overlayStore';
import { ClosingPortalHostsLayer } from './ClosingPortalHostsLayer';
import { LiftedHosts } from './LiftedHosts';
import { useHostLayer } from './useHostLayer';
import { useLiftedRects } from './useLiftedRects';
import { type LiftMotion, useLiftMotion } from './useLiftMotion';

const AS_MODAL = { 'aria-modal': true, onAccessibilityEscape: closeOverlay, role: 'dialog' } as const;

function Backdrop({ opacity }: { opacity: LiftMotion['backdrop'] }) {
  const { MessageOverlayBackground } = useComponentsContext();
  const fade = useAnimatedStyle(() => ({ opacity: opacity.get() }));
  return (
    <Animated.View style={[styles.backdrop, fade]}>
      <MessageOverlayBackground />
    </Animated.View>
  );
}

/** Lifts a message with its reaction picker and its menu over a backdrop. Only the top layer does anything. */
export const MessageOverlayHostLayer = memo(function MessageOverlayHostLayer({
  hostLayerId,
}: {
  hostLayerId: string;
}) {
  const { frame, hostSuffix, layer, measureFrame, phase } = useHostLayer(hostLayerId);
  const rects = useLiftedRects();
  const motion = useLiftMotion(phase, rects);
  const name = useA11yLabel('common.messageOverlay.accessibilityLabel');
  const isActive = phase !== 'idle';

  return (
    <View
      {...aimedPresses}
      {...(isActive && { ...AS_MODAL, 'aria-label': name })}
      collapsable={false}
      onLayout={measureFrame}
      ref={layer}
      style={styles.layer}
    >
      {isActive && <Backdrop opacity={motion.backdrop} />}
      <LiftedHosts frame={frame} hostSuffix={hostSuffix} motion={motion} phase={phase} rects={rects} />
      <ClosingPortalHostsLayer
        closeCoverOpacity={motion.closeCoverOpacity}
        frame={frame}
        hostSuffix={hostSuffix}
      />
    </View>
  );
});

const styles = StyleSheet.create({
  backdrop: { ...StyleSheet.absoluteFill, pointerEvents: 'none' },
  layer: { ...coverWindow, pointerEvents: 'box-none', userSelect: 'none' },
});
