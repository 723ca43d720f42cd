import { type PropsWithChildren, type ReactNode, useEffect } from 'react';
import { Pressable, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { GestureDetector } from 'react-native-gesture-handler';
import Animated, { type SharedValue, useAnimatedStyle, useDerivedValue } from 'react-native-reanimated';
import { isRightToLeft } from '../../../platform';
import { useSwipeRegistryContext } from './SwipeRegistryContext';
import { type SwipeMotion, type SwipeOptions, type SwipeSide, useSwipeMotion } from './useSwipeMotion';

type RenderActions = (progress: SharedValue<number>, translation: SharedValue<number>) => ReactNode;

/** Left and right are meant as under a left-to-right layout, and trade places under the other. */
export interface SwipableProps extends SwipeOptions {
  childrenContainerStyle?: StyleProp<ViewStyle>;
  containerStyle?: StyleProp<ViewStyle>;
  renderLeftActions?: RenderActions;
  renderRightActions?: RenderActions;
  testID?: string;
}

export interface SwipableWrapperProps extends PropsWithChildren {
  swipableProps?: SwipableProps;
  /** The row's name in the swipe registry. Without one the row swipes on its own. */
  swipeableId?: string;
}

function getScreenSides({
  overshootLeft,
  overshootRight,
  renderLeftActions,
  renderRightActions,
}: SwipableProps) {
  const start = { overshoot: overshootLeft ?? false, render: renderLeftActions };
  const end = { overshoot: overshootRight ?? true, render: renderRightActions };
  return isRightToLeft() ? { left: end, right: start } : { left: start, right: end };
}

function Actions({ motion, render, side }: { motion: SwipeMotion; render: RenderActions; side: SwipeSide }) {
  const { setWidth, state, translation, widths } = motion;
  const progress = useDerivedValue(() => {
    const uncovered = side === 'left' ? translation.get() : -translation.get();
    const width = widths.get()[side] ?? 0;
    return width > 0 ? Math.max(0, uncovered / width) : 0;
  });
  const visibility = useAnimatedStyle(() => ({ opacity: progress.get() > 0 ? 1 : 0 }));
  const isAtEnd = (side === 'right') !== isRightToLeft();

  return (
    <Animated.View style={[styles.actions, isAtEnd && styles.atEnd, visibility]}>
      <View
        onLayout={({ nativeEvent }) => setWidth(side, nativeEvent.layout.width)}
        style={[styles.row, state !== 'open' && styles.untouchable]}
      >
        {render(progress, translation)}
      </View>
    </Animated.View>
  );
}

/**
 * A row that is dragged sideways to uncover its actions. It stands in every row of a long list, so a shut row
 * costs two views and one gesture: the actions are mounted only while they can be seen.
 */
export function SwipableWrapper({ children, swipableProps = {}, swipeableId }: SwipableWrapperProps) {
  const registry = useSwipeRegistryContext();
  const { left, right } = getScreenSides(swipableProps);
  const motion = useSwipeMotion({
    ...swipableProps,
    hasLeft: !!left.render,
    hasRight: !!right.render,
    onSwipeableOpenStartDrag: (direction) => {
      if (swipeableId) registry?.notifyWillOpen(swipeableId);
      swipableProps.onSwipeableOpenStartDrag?.(direction);
    },
    onSwipeableWillClose: (direction) => {
      if (swipeableId) registry?.updateOpenTracker(swipeableId, false);
      swipableProps.onSwipeableWillClose?.(direction);
    },
    overshootLeft: left.overshoot,
    overshootRight: right.overshoot,
  });
  const { close, gesture, state, translation } = motion;
  const position = useAnimatedStyle(() => ({ transform: [{ translateX: translation.get() }] }));

  useEffect(
    () => (swipeableId ? registry?.registerSwipeable(swipeableId, close) : undefined),
    [close, registry, swipeableId],
  );

  return (
    <GestureDetector gesture={gesture} touchAction="pan-y">
      <View style={[styles.container, swipableProps.containerStyle]} testID={swipableProps.testID}>
        {state !== 'shut' && left.render && <Actions motion={motion} render={left.render} side="left" />}
        {state !== 'shut' && right.render && <Actions motion={motion} render={right.render} side="right" />}
        <Animated.View style={[position, swipableProps.childrenContainerStyle]}>
          {children}
          {/* Also while it closes: the second half of a double tap on a button is no press on the row. */}
          {(state === 'open' || state === 'closing') && (
            <Pressable accessible={false} onPress={close} style={StyleSheet.absoluteFill} tabIndex={-1} />
          )}
        </Animated.View>
      </View>
    </GestureDetector>
  );
}

const styles = StyleSheet.create({
  actions: { ...StyleSheet.absoluteFill, flexDirection: 'row', pointerEvents: 'box-none' },
  atEnd: { justifyContent: 'flex-end' },
  container: { overflow: 'hidden' },
  row: { flexDirection: 'row' },
  untouchable: { pointerEvents: 'none' },
});
