import { useEffect, useMemo, useState } from 'react';
import { Gesture } from 'react-native-gesture-handler';
import {
  interpolate,
  type SharedValue,
  useAnimatedReaction,
  useAnimatedStyle,
  useSharedValue,
  withDelay,
  withSpring,
} from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { cancelPress } from '../../../platform';
import { useOptionGap } from './CreatePollContentContext';
import {
  findTargetIndex,
  type OptionPositions,
  type RowOrder,
  recalculatePositionCache,
  reorderInverseIndexCache,
  startingTop,
} from './optionLayout';

/** How far a row follows the finger beyond the ends of the list. */
const OVERSHOOT = 10;
const SETTLE_DELAY_MS = 200;
const LIFTED_SCALE = 1.025;
const RESTING_SCALE = 0.98;

export interface OptionDragProps {
  currentOptionPositions: SharedValue<OptionPositions>;
  draggedItemId: SharedValue<string | null>;
  /** The option's place in the poll. */
  index: number;
  /** Springs from 0 to 1 while any row is dragged. */
  isDragging: SharedValue<number>;
  /** Called at the end of every drag. */
  onNewOrder: (order: RowOrder) => void;
  optionId: string;
}

/** Places one row, and lets its handle drag it. Every frame is worked out on the interface thread. */
export function useOptionDrag(props: OptionDragProps) {
  const { currentOptionPositions: positions, draggedItemId, index, isDragging, onNewOrder, optionId } = props;
  const gap = useOptionGap();
  const [firstTop] = useState(() => startingTop(positions.get(), optionId, index, gap));
  const top = useSharedValue(firstTop);
  const dragStartTop = useSharedValue(0);
  const previousDragTop = useSharedValue(0);

  // Also to the place where it was going already: in strict mode React stops the spring of a row that it moves.
  useAnimatedReaction(
    () => positions.get().positionCache[optionId]?.updatedTop,
    (place) => {
      if (place !== undefined && draggedItemId.get() !== optionId) top.set(withSpring(place));
    },
  );

  const pan = useMemo(
    () =>
      Gesture.Pan()
        .onStart(() => {
          scheduleOnRN(cancelPress);
          const own = positions.get().positionCache[optionId];
          if (!own || draggedItemId.get() !== null) return;
          isDragging.set(withSpring(1));
          draggedItemId.set(optionId);
          dragStartTop.set(own.updatedTop);
          previousDragTop.set(own.updatedTop);
        })
        .onUpdate(({ translationY }) => {
          const { inverseIndexCache: order, positionCache, totalHeight } = positions.get();
          const own = positionCache[optionId];
          if (!own || draggedItemId.get() !== optionId) return;
          const newTop = dragStartTop.get() + translationY;
          const frameDeltaY = newTop - previousDragTop.get();
          previousDragTop.set(newTop);
          const maxBound = Math.max(0, totalHeight - own.updatedHeight);
          if (newTop < -OVERSHOOT || newTop > maxBound + OVERSHOOT) return;
          top.set(newTop);
          const bottom = newTop + own.updatedHeight;
          const newIndex = findTargetIndex(
            order,
            positionCache,
            own.updatedIndex,
            newTop,
            bottom,
            frameDeltaY,
          );
          if (newIndex === own.updatedIndex) return;
          const inverseIndexCache = reorderInverseIndexCache(order, optionId, newIndex);
          positions.set({
            inverseIndexCache,
            ...recalculatePositionCache(inverseIndexCache, positionCache, gap),
          });
        })
        .onEnd(() => {
          if (draggedItemId.get() !== optionId) return;
          const { inverseIndexCache, positionCache } = positions.get();
          top.set(withSpring(positionCache[optionId]?.updatedTop ?? top.get()));
          isDragging.set(withDelay(SETTLE_DELAY_MS, withSpring(0)));
          draggedItemId.set(null);
          scheduleOnRN(onNewOrder, inverseIndexCache);
        }),
    [draggedItemId, dragStartTop, gap, isDragging, onNewOrder, optionId, positions, previousDragTop, top],
  );

  // A row that is removed while it is dragged hears of no end, and no other could be dragged after it.
  useEffect(
    () => () => {
      if (draggedItemId.get() !== optionId) return;
      isDragging.set(withSpring(0));
      draggedItemId.set(null);
    },
    [draggedItemId, isDragging, optionId],
  );

  const placement = useAnimatedStyle(() => {
    const isCurrentDraggingItem = draggedItemId.get() === optionId;
    const scale = interpolate(
      isDragging.get(),
      [0, 1],
      [1, isCurrentDraggingItem ? LIFTED_SCALE : RESTING_SCALE],
    );
    return { top: top.get(), transform: [{ scale }], zIndex: isCurrentDraggingItem ? 1 : 0 };
  });

  return { pan, placement };
}
