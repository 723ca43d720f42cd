import { type PropsWithChildren, useMemo } from 'react';
import { Platform, StyleSheet, View } from 'react-native';
import { Gesture, GestureDetector } from 'react-native-gesture-handler';
import Animated, { scrollTo, useAnimatedRef, useScrollOffset, useSharedValue } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { clamp } from '../../../common';
import { cancelPress, isRightToLeft } from '../../../platform';

const ACTIVATION_DISTANCE = 5;
const GLIDE_SECONDS = 0.3;
// From right to left a browser counts its offsets below zero. Its style sheets refuse this property, so it stands alone.
const LEFT_TO_RIGHT = { direction: 'ltr' } as const;

function useSidewaysPan() {
  const scroller = useAnimatedRef<Animated.ScrollView>();
  const currentOffset = useScrollOffset(scroller);
  const offsetBeforeScroll = useSharedValue(0);
  const contentWidth = useSharedValue(0);
  const visibleContentWidth = useSharedValue(0);

  const pan = useMemo(
    () =>
      Gesture.Pan()
        .activeOffsetX([-ACTIVATION_DISTANCE, ACTIVATION_DISTANCE])
        .onStart(() => {
          offsetBeforeScroll.set(currentOffset.get());
          scheduleOnRN(cancelPress);
        })
        .onUpdate(({ translationX }) => scrollTo(scroller, offsetBeforeScroll.get() - translationX, 0, false))
        .onEnd(({ translationX, velocityX }) => {
          const hidden = Math.max(0, contentWidth.get() - visibleContentWidth.get());
          const offset = clamp(
            offsetBeforeScroll.get() - translationX - GLIDE_SECONDS * velocityX,
            0,
            hidden,
          );
          scrollTo(scroller, offset, 0, true);
        }),
    [contentWidth, currentOffset, offsetBeforeScroll, scroller, visibleContentWidth],
  );
  return { contentWidth, pan, scroller, visibleContentWidth };
}

/** Scrolls what is wider than its bubble. It follows a pan of its own, which wins over the swipe of the message. */
export function MarkdownReactiveScrollView({ children }: PropsWithChildren) {
  const { contentWidth, pan, scroller, visibleContentWidth } = useSidewaysPan();
  return (
    <View style={[styles.container, isRightToLeft() && LEFT_TO_RIGHT]}>
      <GestureDetector gesture={pan} touchAction="pan-y">
        <Animated.ScrollView
          contentContainerStyle={styles.content}
          horizontal
          nestedScrollEnabled
          onContentSizeChange={(width) => contentWidth.set(width)}
          onLayout={({ nativeEvent }) => visibleContentWidth.set(nativeEvent.layout.width)}
          ref={scroller}
          // A browser keeps its own scrolling for the wheel and the keys; by it the message's swipe knows to keep out.
          scrollEnabled={Platform.OS === 'web'}
          showsHorizontalScrollIndicator={false}
          testID="markdown-scroller"
        >
          {children}
        </Animated.ScrollView>
      </GestureDetector>
    </View>
  );
}

const styles = StyleSheet.create({
  container: { width: '100%' },
  content: { flexGrow: 1 },
});
