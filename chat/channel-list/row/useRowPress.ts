import type { GestureResponderEvent, PressableProps } from 'react-native';
import type { ChatChannel } from '../../../clients/chat';
import { useA11yLabel } from '../../root/accessibility/useA11yLabel';
import type { ChannelsContextValue } from '../../root/contexts/ChannelsContext';
import { contextMenuProps } from '../../ui/contextMenuProps';
import { useSwipeRegistryContext } from '../../ui/swipe/SwipeRegistryContext';
import { useOpenChannelSheet } from '../sheet/ChannelSheetProvider';
import { noteOpened } from './useKeptFocus';

/** A mouse, a keyboard and a screen reader do not swipe: they get the sheet, with the swipe's actions in it. */
function useActionsWithoutSwipe(channel: ChatChannel): PressableProps {
  const openSheet = useOpenChannelSheet();
  const label = useA11yLabel('channelPreview.actions.accessibilityLabel');
  if (!openSheet) return {};
  const open = () => openSheet({ channel });
  return {
    ...contextMenuProps(open),
    accessibilityActions: label ? [{ label, name: 'openSheet' }] : undefined,
    onAccessibilityAction: open,
  };
}

/** The chat on whose row a finger or a mouse was last put down in a browser. */
let pointedAt: ChatChannel | undefined;

/** A browser clicks the row that lies under a finger at its release, and a new message may have moved the list. */
function meantBy({ nativeEvent }: GestureResponderEvent, clicked: ChatChannel) {
  // Only a pointer's click has a count: not one that a key or a screen reader made, nor a press on the phone.
  const isByPointer = (nativeEvent as unknown as MouseEvent).detail > 0;
  return (isByPointer && pointedAt) || clicked;
}

/** While a row of the list is swiped open, a press only shuts it. */
export function useRowPress(channel: ChatChannel, onSelect: ChannelsContextValue['onSelect']) {
  const registry = useSwipeRegistryContext();
  const selects = () => !registry?.hasOpen();
  const onPress = (event: GestureResponderEvent) => {
    if (!selects()) return registry?.closeAll();
    noteOpened(channel, event);
    onSelect?.(meantBy(event, channel));
  };
  const pressProps: PressableProps = {
    ...useActionsWithoutSwipe(channel),
    accessibilityHint: useA11yLabel('channelPreview.doubleTapToOpen.accessibilityLabel'),
    onPress,
    onPointerDown: () => {
      pointedAt = channel;
    },
    role: 'button',
  };
  return { pressProps, selects };
}
