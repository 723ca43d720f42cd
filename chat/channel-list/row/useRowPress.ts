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

/** While a row of the list is swiped open, a press only shuts it. */
export function useRowPress(channel: ChatChannel, onSelect: ChannelsContextValue['onSelect']) {
  const registry = useSwipeRegistryContext();
  const selects = () => !registry?.hasOpen();
  const onPress = (event: GestureResponderEvent) => {
    if (!selects()) return registry?.closeAll();
    noteOpened(channel, event);
    onSelect?.(channel);
  };
  const pressProps: PressableProps = {
    ...useActionsWithoutSwipe(channel),
    accessibilityHint: useA11yLabel('channelPreview.doubleTapToOpen.accessibilityLabel'),
    onPress,
    role: 'button',
  };
  return { pressProps, selects };
}
