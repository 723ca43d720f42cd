import type { PropsWithChildren } from 'react';
import { StyleSheet, View } from 'react-native';
import { aimedPresses } from '../../../platform';
import { useAccessibilityContext } from '../../root/accessibility/AccessibilityContext';
import { useScreenReaderContext } from '../../root/accessibility/ScreenReaderContext';
import { useOverlayContext } from '../../root/contexts/OverlayContext';
import { useHasActiveId } from '../../root/overlay/overlayStore';

/**
 * Hides the screens from a running screen reader while a lifted message or the gallery covers them. While accessibility
 * is off it has no box of its own, but stays mounted: taking it out of the tree would reset every screen.
 */
export function OverlayA11yShield({ children }: PropsWithChildren) {
  const { enabled } = useAccessibilityContext();
  const { enabled: isScreenReaderOn } = useScreenReaderContext();
  const { overlay } = useOverlayContext();
  const isCovered = useHasActiveId() || overlay === 'gallery';
  return (
    <View
      {...aimedPresses}
      aria-hidden={(isScreenReaderOn && isCovered) || undefined}
      collapsable={false}
      style={enabled ? styles.shield : styles.boxless}
      testID="overlay-a11y-shield"
    >
      {children}
    </View>
  );
}

const styles = StyleSheet.create({
  boxless: { display: 'contents' },
  shield: { flex: 1, pointerEvents: 'box-none' },
});
