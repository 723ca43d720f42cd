import type { AccessibilityProps, GestureResponderEvent, PressableProps } from 'react-native';
import { useAccessibilityContext } from './AccessibilityContext';

const ACTIVATE_ACTIONS = [{ name: 'activate' }];

interface Options {
  onPress?: PressableProps['onPress'];
  shouldHandleActivate?: boolean;
}

/** To be spread onto a pressable view, so that a screen reader's double tap presses it. */
export function useAccessibilityActivateAction({
  onPress,
  shouldHandleActivate,
}: Options): Pick<AccessibilityProps, 'accessibilityActions' | 'onAccessibilityAction'> | undefined {
  const { enabled } = useAccessibilityContext();
  if (!enabled || !shouldHandleActivate || !onPress) return undefined;
  return {
    accessibilityActions: ACTIVATE_ACTIONS,
    onAccessibilityAction: (event) => {
      // A screen reader's press has no touch: the handler gets the action's event in its place.
      if (event.nativeEvent.actionName === 'activate') onPress(event as unknown as GestureResponderEvent);
    },
  };
}
