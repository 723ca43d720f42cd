import { createElement, type PropsWithChildren, useState } from 'react';
import { type NativeScrollEvent, View, type ViewProps } from 'react-native';

// The toolkit's own flag is always off in a browser, where the page carries the direction.
export const isRightToLeft = () => document.dir === 'rtl';

/** How far a row has scrolled from its start. From right to left a browser counts below zero. */
export const scrolledSideways = ({ contentOffset }: NativeScrollEvent) => Math.abs(contentOffset.x);

/** The toolkit finds the sides of `start` and `end` by the nearest view that names a direction, and not by the page. */
export function PageDirection({ children }: PropsWithChildren) {
  const [isReversed] = useState(isRightToLeft);
  const named = { dir: 'rtl', style: { display: 'contents' } } as ViewProps;
  return isReversed ? createElement(View, named, children) : children;
}
