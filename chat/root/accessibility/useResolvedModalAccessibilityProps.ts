import type { AccessibilityProps } from 'react-native';
import { useAccessibilityContext } from './AccessibilityContext';

/** To be spread onto the view that holds modal content. */
export function useResolvedModalAccessibilityProps(): Pick<AccessibilityProps, 'importantForAccessibility'> {
  return useAccessibilityContext().enabled ? { importantForAccessibility: 'yes' } : {};
}
