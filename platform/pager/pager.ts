import type { View, ViewStyle } from 'react-native';

/** A row of pages that a finger moves. It runs from left to right in every language. */
export const pagerStrip: ViewStyle = { direction: 'ltr', flexDirection: 'row' };

/** What the row adds to its animated style, by whether its page is zoomed. */
export const pagerLayer: Record<'resting' | 'zoomed', object> = { resting: {}, zoomed: {} };

/** Keeps the keyboard inside a view that covers the window, and pages with its arrows. Returns the undo. */
export const holdPager = (_cover: View, _turnPage: (step: 1 | -1) => void): (() => void) | undefined =>
  undefined;
