import type { NativeScrollEvent } from 'react-native';

// The toolkit's own flag is always off in a browser, where the page carries the direction.
export const isRightToLeft = () => document.dir === 'rtl';

/** How far a row has scrolled from its start. From right to left a browser counts below zero. */
export const scrolledSideways = ({ contentOffset }: NativeScrollEvent) => Math.abs(contentOffset.x);
