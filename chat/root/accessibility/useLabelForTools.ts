import { useAccessibilityContext } from './AccessibilityContext';

/**
 * A fixed label by which tools find a view. It would be read out in place of the view's own words, so there is
 * none while accessibility is on.
 */
export const useLabelForTools = (label: string) => (useAccessibilityContext().enabled ? undefined : label);
