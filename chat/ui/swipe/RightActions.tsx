import type { ComponentType } from 'react';
import { Pressable, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import Animated, { interpolate, type SharedValue, useAnimatedStyle } from 'react-native-reanimated';
import { isRightToLeft } from '../../../platform';
import type { SwipeSide } from './useSwipeMotion';

const ACTION_WIDTH = 80;
const MAX_STRIP_WIDTH = 240;
const STRETCH_DISTANCE = 40;
const STRETCH_WIDTH = 8;

export interface SwipeActionItem {
  action: () => unknown;
  /** The button's face. */
  Content: ComponentType;
  /** The box around the face, which carries the button's colour. */
  contentContainerStyle?: StyleProp<ViewStyle>;
  id: string;
  /** What a screen reader calls the button. */
  label?: string;
}

export interface RightActionsProps {
  /** From the row's content outwards. */
  items: SwipeActionItem[];
  /** By default the side at which a line ends. */
  side?: SwipeSide;
  translation: SharedValue<number>;
}

export function getRightActionsLayout(count = 0) {
  const containerWidth = Math.min(count * ACTION_WIDTH, MAX_STRIP_WIDTH);
  return { containerWidth, itemWidth: count > 0 ? containerWidth / count : 0 };
}

interface ActionProps extends ReturnType<typeof getRightActionsLayout> {
  /** Turns the row's translation into the distance that is uncovered. */
  factor: number;
  item: SwipeActionItem;
  translation: SharedValue<number>;
}

function Action({ containerWidth, factor, item, itemWidth, translation }: ActionProps) {
  const box = useAnimatedStyle(() => ({
    width: interpolate(
      factor * translation.get(),
      [0, containerWidth, containerWidth + STRETCH_DISTANCE],
      [0, itemWidth, itemWidth + STRETCH_WIDTH],
      'clamp',
    ),
  }));
  const face = useAnimatedStyle(() => ({
    transform: [{ scale: interpolate(factor * translation.get(), [0, containerWidth], [0, 1], 'clamp') }],
  }));

  return (
    <Animated.View style={[styles.box, box]}>
      <Pressable
        aria-label={item.label}
        onPress={() => item.action()}
        role="button"
        style={styles.button}
        testID={`swipe-action-${item.id}`}
      >
        <View style={item.contentContainerStyle}>
          <Animated.View style={face}>
            <item.Content />
          </Animated.View>
        </View>
      </Pressable>
    </Animated.View>
  );
}

/** The strip of buttons behind a row, which grow out of the edge as the row is dragged. */
export function RightActions({
  items,
  side = isRightToLeft() ? 'left' : 'right',
  translation,
}: RightActionsProps) {
  const layout = getRightActionsLayout(items.length);
  const isAtEnd = (side === 'right') !== isRightToLeft();
  const factor = side === 'right' ? -1 : 1;

  return (
    <View style={[styles.strip, !isAtEnd && styles.reversed, { width: layout.containerWidth }]}>
      {items.map((item) => (
        <Action {...layout} factor={factor} item={item} key={item.id} translation={translation} />
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  box: { overflow: 'hidden' },
  button: { flex: 1 },
  reversed: { flexDirection: 'row-reverse' },
  strip: { flexDirection: 'row', justifyContent: 'flex-end' },
});
