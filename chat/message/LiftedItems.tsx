import { memo, useDeferredValue } from 'react';
import { type LayoutChangeEvent, StyleSheet, View } from 'react-native';
import { isRightToLeft, Portal } from '../../platform';
import { useComponentsContext } from '../root/components/ComponentsContext';
import { useMessageContext } from '../root/contexts/MessageContext';
import { type OverlayRect, useMessageOverlayRuntimeContext } from '../root/contexts/MessageOverlayContexts';
import { useOwnCapabilitiesContext } from '../root/contexts/OwnCapabilitiesContext';
import { OVERLAY_HOSTS } from '../root/overlay/hostLayers';
import { setOverlayBottomH, setOverlayTopH } from '../root/overlay/overlayStore';
import { MessageActionListWithActions } from './actions/MessageActionListWithActions';

// Neither is drawn again when the overlay begins to close, which would cost the movement its first frames.
const Menu = memo(MessageActionListWithActions);
const Picker = memo(function Picker() {
  const { MessageReactionPicker } = useComponentsContext();
  const { dismissOverlay, handleReaction } = useMessageContext();
  const { sendReaction } = useOwnCapabilitiesContext();
  return (
    <MessageReactionPicker
      dismissOverlay={dismissOverlay}
      handleReaction={sendReaction ? handleReaction : undefined}
    />
  );
});

/** The reaction picker above a lifted message and the action list below it, in line with its bubble. */
export function LiftedItems({ anchor }: { anchor?: OverlayRect }) {
  const { alignment } = useMessageContext();
  const target = useMessageOverlayRuntimeContext().overlayTargetRectRef.current;
  // They grow from nothing, so the message need not wait for them: drawing them is half the work of a lift.
  const isMessageUp = useDeferredValue(true, false);
  if (!isMessageUp || !anchor || !target) return null;

  const standsRight = (alignment === 'right') !== isRightToLeft();
  const lineUp = ({ nativeEvent: { layout } }: LayoutChangeEvent) => ({
    h: layout.height,
    w: layout.width,
    x: standsRight ? anchor.x + anchor.w - layout.width : anchor.x,
  });
  const placeAbove = (event: LayoutChangeEvent) => {
    const item = lineUp(event);
    setOverlayTopH({ ...item, y: target.y - item.h });
  };
  const placeBelow = (event: LayoutChangeEvent) =>
    setOverlayBottomH({ ...lineUp(event), y: target.y + target.h });

  return (
    <>
      <Portal hostName={OVERLAY_HOSTS.top}>
        <View onLayout={placeAbove} style={styles.item}>
          <Picker />
        </View>
      </Portal>
      <Portal hostName={OVERLAY_HOSTS.bottom}>
        <View onLayout={placeBelow} style={styles.item}>
          <Menu />
        </View>
      </Portal>
    </>
  );
}

const styles = StyleSheet.create({ item: { alignSelf: 'flex-start' } });
