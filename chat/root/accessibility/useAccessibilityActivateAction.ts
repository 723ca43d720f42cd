import type { AccessibilityActionEvent, AccessibilityProps } from 'react-native';
import { useAccessibilityContext } from './AccessibilityContext';

const ACTIVATE_ACTIONS = [{ name: 'activate' }];

interface Options {
  onPress?: ((event: AccessibilityActionEvent) => void) | null;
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
      if (event.nativeEvent.actionName === 'activate') onPress(event);
    },
  };
}
