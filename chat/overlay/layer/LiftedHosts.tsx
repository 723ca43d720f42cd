/*
 * Places the portal hosts for the lifted message and the items above and below it, and moves them
 * as the overlay opens, scrolls and closes. `useHostStyles` joins for each host a place, taken
 * from `rects`, with a transform driven by `motion`. `LiftedHosts` gives these styles either to
 * its own `Host` views or to the app's `MessageActions`.
 */
import { type StyleProp, StyleSheet, type ViewStyle } from 'react-native';
import Animated, { type AnimatedStyle, type SharedValue, useAnimatedStyle } from 'react-native-reanimated';
import { PortalHost } from '../../../platform';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import type { OverlayRect } from '../../root/contexts/MessageOverlayContexts';
import { OVERLAY_HOSTS } from '../../root/overlay/hostLayers';
import { fitAcross } from './geometry';
import { PressArea } from './PressArea';
import { placeInFrame } from './placeInFrame';
import type { LiftedRects } from './useLiftedRects';
import type { LiftMotion, Phase } from './useLiftMotion';

type HostStyle = StyleProp<AnimatedStyle<ViewStyle>>;

/** What an app's own arrangement of the three portal hosts is given. */
export interface MessageActionsProps {
  bottomItemStyle: HostStyle;
  hostStyle: HostStyle;
  /**
   * For the `PortalHost` within each styled view, so that it fills that view.
   */
  portalHostStyle: ViewStyle;
  topItemStyle: HostStyle;
}

interface LiftedHostsProps {
  frame: OverlayRect;
  hostSuffix: string;
  motion: LiftMotion;
  phase: Phase;
  rects: LiftedRects;
}

/** Apart from the movement, so that a frame of it changes no layout. */
function usePlace(rect: SharedValue<OverlayRect | undefined>, frame: OverlayRect, keepInside: boolean) {
  return useAnimatedStyle(() => {
    const now = rect.get();
    const place = placeInFrame(
      now && keepInside ? { ...now, x: fitAcross(now.x, now.w, frame) } : now,
      frame,
    );
    // An item stays invisible until it has been measured, while the message, which is not kept
    // inside, is opaque from the start.
    return { ...place, opacity: now || !keepInside ? 1 : 0 };
  }, [frame, keepInside]);
}

function useItemMovement(shift: SharedValue<number>, scale: SharedValue<number>) {
  // The shift comes before the scale and is therefore not scaled itself: 100 with a scale of 0.5
  // still moves the item by 100.
  return useAnimatedStyle(() => ({ transform: [{ translateY: shift.get() }, { scale: scale.get() }] }));
}

function useHostStyles({ frame, motion, rects }: LiftedHostsProps) {
  const { backdrop, scrollY, shiftOfBottom, shiftOfMessage, shiftOfTop } = motion;
  // Scrolling down moves the message up: a shift of 120 with `scrollY` at 50 leaves it 70 below
  // its place.
  const messageMovement = useAnimatedStyle(() => ({
    transform: [{ translateY: shiftOfMessage.get() - scrollY.get() }],
  }));
  return {
    bottomItemStyle: [
      styles.host,
      usePlace(rects.bottomH, frame, true),
      useItemMovement(shiftOfBottom, backdrop),
    ],
    hostStyle: [styles.host, usePlace(rects.messageH, frame, false), messageMovement],
    topItemStyle: [styles.host, usePlace(rects.topH, frame, true), useItemMovement(shiftOfTop, backdrop)],
  };
}

function Host({ name, style, testID }: { name: string; style: HostStyle; testID: string }) {
  return (
    <Animated.View style={style} testID={testID}>
      <PortalHost name={name} style={styles.fill} />
    </Animated.View>
  );
}

export function LiftedHosts(props: LiftedHostsProps) {
  const { frame, hostSuffix, motion, phase } = props;
  const { MessageActions } = useComponentsContext();
  const hostStyles = useHostStyles(props);
  const pressArea = phase !== 'idle' && (
    <PressArea closing={phase === 'closing'} height={frame.h} motion={motion} />
  );

  // The app's arrangement is given no suffix for its host names, so it is drawn only by the layer
  // that has none.
  if (MessageActions) {
    return (
      <>
        {pressArea}
        {!hostSuffix && <MessageActions {...hostStyles} portalHostStyle={styles.fill} />}
      </>
    );
  }
  // Later siblings are drawn over earlier ones: the press area covers the message, and the two
  // items lie above the press area.
  return (
    <>
      <Host
        name={OVERLAY_HOSTS.message + hostSuffix}
        style={hostStyles.hostStyle}
        testID="message-overlay-message"
      />
      {pressArea}
      <Host
        name={OVERLAY_HOSTS.top + hostSuffix}
        style={hostStyles.topItemStyle}
        testID="message-overlay-top"
      />
      <Host
        name={OVERLAY_HOSTS.bottom + hostSuffix}
        style={hostStyles.bottomItemStyle}
        testID="message-overlay-bottom"
      />
    </>
  );
}

const styles = StyleSheet.create({
  fill: StyleSheet.absoluteFill,
  host: { position: 'absolute' },
});
