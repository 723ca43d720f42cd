/*
 * Draws a portal host over each view registered under a host name, fading with
 * `closeCoverOpacity`. The layouts come from `useClosingPortalLayouts`, and each slot reads its
 * layout and opacity from shared values within animated styles, so a view that moves takes its
 * slot along without a new render.
 */
import { StyleSheet } from 'react-native';
import Animated, { type SharedValue, useAnimatedStyle } from 'react-native-reanimated';
import { PortalHost } from '../../../platform';
import type { OverlayRect } from '../../root/contexts/MessageOverlayContexts';
import { useClosingPortalLayouts } from '../../root/overlay/closingPortals';
import { placeInFrame } from './placeInFrame';

interface LayerProps {
  closeCoverOpacity: SharedValue<number>;
  frame: OverlayRect;
  hostSuffix: string;
}

interface SlotProps extends LayerProps {
  hostName: string;
  layout: SharedValue<OverlayRect>;
}

function ClosingPortalHostSlot({ closeCoverOpacity, frame, hostName, hostSuffix, layout }: SlotProps) {
  const place = useAnimatedStyle(() => placeInFrame(layout.get(), frame), [frame, layout]);
  const fade = useAnimatedStyle(() => ({ opacity: closeCoverOpacity.get() }));
  return (
    <Animated.View style={[styles.slot, place, fade]} testID={`closing-portal-host-slot-${hostName}`}>
      <PortalHost name={hostName + hostSuffix} style={StyleSheet.absoluteFill} />
    </Animated.View>
  );
}

/** A portal host over each view that is to be drawn above the backdrop while an overlay closes. */
export function ClosingPortalHostsLayer(props: LayerProps) {
  return Object.entries(useClosingPortalLayouts()).map(([hostName, registrations]) => {
    // Several views may register under one host name. The last one gives the place, and an empty
    // list draws no slot.
    const layout = registrations.at(-1)?.layout;
    return layout && <ClosingPortalHostSlot {...props} hostName={hostName} key={hostName} layout={layout} />;
  });
}

const styles = StyleSheet.create({
  // It stays over its view when the overlay is long gone.
  slot: { pointerEvents: 'none', position: 'absolute', zIndex: 2 },
});
