import { type NativeScrollEvent, Pressable, StyleSheet } from 'react-native';
import Animated, { useAnimatedScrollHandler, useAnimatedStyle } from 'react-native-reanimated';
import { useRenewal } from '../../../platform';
import { closeOverlay } from '../../root/overlay/overlayStore';
import type { LiftMotion } from './useLiftMotion';

interface PressAreaProps {
  closing: boolean;
  height: number;
  motion: LiftMotion;
}

/**
 * Lies unseen over the backdrop and the lifted message: a press closes the overlay, and scrolling it moves a
 * message that is too tall. Being a real scroller, it follows a finger, a fling and a wheel alike.
 */
export function PressArea({ closing, height, motion: { placement, scrollY } }: PressAreaProps) {
  // One tap opens the menu of a message that failed, and a second one would close it again.
  useRenewal();
  const length = useAnimatedStyle(() => ({ height: height + placement.get().maxScroll }), [height]);
  const onScroll = useAnimatedScrollHandler(
    ({ contentOffset }: NativeScrollEvent) => {
      if (!closing) scrollY.set(Math.max(0, Math.min(contentOffset.y, placement.get().maxScroll)));
    },
    [closing],
  );

  return (
    <Animated.ScrollView
      bounces={false}
      keyboardShouldPersistTaps="always"
      onScroll={onScroll}
      overScrollMode="never"
      showsVerticalScrollIndicator={false}
      style={[StyleSheet.absoluteFill, closing && styles.overTheItems]}
    >
      <Animated.View style={length}>
        <Pressable
          accessible={false}
          onPress={closeOverlay}
          style={styles.press}
          tabIndex={-1}
          testID="message-overlay-backdrop"
        />
      </Animated.View>
    </Animated.ScrollView>
  );
}

const styles = StyleSheet.create({
  // The second half of a double tap must not choose an entry once more.
  overTheItems: { zIndex: 1 },
  press: { cursor: 'auto', flex: 1, outlineStyle: 'solid', outlineWidth: 0 },
});
