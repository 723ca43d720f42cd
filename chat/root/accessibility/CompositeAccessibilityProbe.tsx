import type { PropsWithChildren } from 'react';
import { View } from 'react-native';
import { HiddenA11yText } from './HiddenA11yText';

/** A screen reader meets the one label in place of the children; without a label, the children as they are. */
export function CompositeAccessibilityProbe({ children, label }: PropsWithChildren<{ label?: string }>) {
  if (!label) return children;
  return (
    <>
      <HiddenA11yText label={label} />
      <View aria-hidden>{children}</View>
    </>
  );
}
