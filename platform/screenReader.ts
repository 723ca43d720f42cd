import { AccessibilityInfo, type HostInstance } from 'react-native';

export const screenReader = {
  /** Whether a polite live region is spoken that comes with its text already in it. */
  speaksNewRegions: true,

  speak: (text: string): void => AccessibilityInfo.announceForAccessibility(text),

  focus: (view: HostInstance): void => AccessibilityInfo.sendAccessibilityEvent(view, 'focus'),

  isRunning: (): Promise<boolean> => AccessibilityInfo.isScreenReaderEnabled(),

  /** Gives the function that ends the subscription. */
  onChange(listener: (isRunning: boolean) => void): () => void {
    const subscription = AccessibilityInfo.addEventListener('screenReaderChanged', listener);
    return () => subscription.remove();
  },
};
