import type { PropsWithChildren } from 'react';
import { StyleSheet, View } from 'react-native';
import { useScreenReaderContext } from '../../root/accessibility/ScreenReaderContext';
import { useOverlayContext } from '../../root/contexts/OverlayContext';
import { useHasActiveId } from '../../root/overlay/overlayStore';

/** Hides the screens from a running screen reader while a lifted message or the gallery covers them. */
export function OverlayA11yShield({ children }: PropsWithChildren) {
  const { enabled: isScreenReaderOn } = useScreenReaderContext();
  const { overlay } = useOverlayContext();
  const isCovered = useHasActiveId() || overlay === 'gallery';
  return (
    <View
      aria-hidden={(isScreenReaderOn && isCovered) || undefined}
      collapsable={false}
      style={styles.shield}
      testID="overlay-a11y-shield"
    >
      {children}
    </View>
  );
}

const styles = StyleSheet.create({ shield: { flex: 1, pointerEvents: 'box-none' } });
