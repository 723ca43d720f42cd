import { useMemo, useState } from 'react';
import { Gesture } from 'react-native-gesture-handler';
import {
  cancelAnimation,
  makeMutable,
  type SharedValue,
  type WithSpringConfig,
  withSpring,
} from 'react-native-reanimated';
import { scheduleOnRN, scheduleOnUI } from 'react-native-worklets';
import { cancelPress } from '../../../platform';
import { useStableCallback } from '../../root/useStableCallback';

const DRAG_SLOP = 10;
const SCROLL_SLOP = 15;
const PROJECTION_SECONDS = 0.1;

export type SwipeSide = 'left' | 'right';

export interface SwipeOptions {
  /** The spring with which the row settles open or shut. */
  animationOptions?: WithSpringConfig;
  enabled?: boolean;
  /** How many points the finger travels for one point of the row. */
  friction?: number;
  /** Is told the way in which the row moves. */
  onSwipeableOpenStartDrag?: (direction: SwipeSide) => void;
  /** Is told the way in which the row moves. */
  onSwipeableWillClose?: (direction: SwipeSide) => void;
  /** The further resistance past the width of the actions. */
  overshootFriction?: number;
  overshootLeft?: boolean;
  overshootRight?: boolean;
}

const SETTLE_SPRING = {
  damping: 24,
  // By default it would end half a second after the last movement that can be seen.
  energyThreshold: 1e-5,
  mass: 1,
  overshootClamping: false,
  stiffness: 180,
};

interface Row {
  /** Where on the screen the drag began. Its speed is not known yet when it takes over. */
  downAt: SharedValue<number>;
  dragStart: SharedValue<number>;
  /** A finger is on the row. Until it has gone nothing under it may be unmounted: a browser would forget the finger. */
  isHeld: SharedValue<boolean>;
  /** The side at which the row rests open or is heading to. */
  openSide: SharedValue<SwipeSide | null>;
  translation: SharedValue<number>;
  /** The width of each side's actions: unknown until they have been laid out. */
  widths: SharedValue<Partial<Record<SwipeSide, number>>>;
}

const createRow = (): Row => ({
  downAt: makeMutable(0),
  dragStart: makeMutable(0),
  isHeld: makeMutable(false),
  openSide: makeMutable<SwipeSide | null>(null),
  translation: makeMutable(0),
  widths: makeMutable({}),
});

function sideUncoveredBy(translation: number): SwipeSide {
  'worklet';
  return translation > 0 ? 'left' : 'right';
}

/** Follows the finger up to `width`, and gives way by `give` for each point beyond. */
function resist(distance: number, width: number | undefined, give: number) {
  'worklet';
  if (width === undefined || Math.abs(distance) <= width) return distance;
  return Math.sign(distance) * (width + (Math.abs(distance) - width) * give);
}

/** `shut`: at rest with no actions mounted. `moved`: dragged from there, or on its way back. `open`: also opening. */
type RowState = 'shut' | 'moved' | 'open' | 'closing';

function useRowState({ onSwipeableOpenStartDrag, onSwipeableWillClose }: SwipeOptions) {
  const [state, setState] = useState<RowState>('shut');
  const onOpenDrag = useStableCallback((direction: SwipeSide) => {
    setState((before) => (before === 'shut' ? 'moved' : before));
    onSwipeableOpenStartDrag?.(direction);
  });
  const onWillClose = useStableCallback((direction: SwipeSide) => {
    setState((before) => (before === 'open' ? 'closing' : before));
    onSwipeableWillClose?.(direction);
  });
  return { onOpenDrag, onWillClose, setState, state };
}

/** The drag and the springs of a row, whose sides are those of the screen in either layout direction. */
export function useSwipeMotion(options: SwipeOptions & { hasLeft: boolean; hasRight: boolean }) {
  const {
    animationOptions = SETTLE_SPRING,
    enabled = true,
    friction = 1.5,
    overshootFriction = 16,
  } = options;
  const { hasLeft, hasRight } = options;
  const giveLeft = options.overshootLeft ? 1 / overshootFriction : 0;
  const giveRight = options.overshootRight ? 1 / overshootFriction : 0;
  const [row] = useState(createRow);
  const { onOpenDrag, onWillClose, setState, state } = useRowState(options);

  const settle = useMemo(
    () => (side: SwipeSide | null, velocity: number) => {
      'worklet';
      const { left = 0, right = 0 } = row.widths.get();
      const target = side ? { left, right: -right }[side] : 0;
      // A row that was dragged shut stands in its place already.
      const uncovered = row.openSide.get() ?? sideUncoveredBy(row.translation.get());
      row.openSide.set(side);
      if (side) scheduleOnRN(setState, 'open');
      else scheduleOnRN(onWillClose, uncovered);
      row.translation.set(
        withSpring(target, { velocity, ...animationOptions }, (finished) => {
          if (finished && !side && !row.isHeld.get()) scheduleOnRN(setState, 'shut');
        }),
      );
    },
    [animationOptions, onWillClose, row, setState],
  );

  const gesture = useMemo(
    () =>
      Gesture.Pan()
        .enabled(enabled)
        .activeOffsetX([-DRAG_SLOP, DRAG_SLOP])
        .failOffsetY([-SCROLL_SLOP, SCROLL_SLOP])
        .onBegin(({ absoluteX }) => {
          row.isHeld.set(true);
          row.downAt.set(absoluteX);
        })
        .onStart(({ absoluteX }) => {
          cancelAnimation(row.translation);
          row.dragStart.set(row.translation.get());
          scheduleOnRN(cancelPress);
          if (!row.openSide.get()) scheduleOnRN(onOpenDrag, absoluteX > row.downAt.get() ? 'right' : 'left');
        })
        .onUpdate(({ translationX }) => {
          const distance = row.dragStart.get() + translationX / friction;
          const { left, right } = row.widths.get();
          if (distance > 0) row.translation.set(hasLeft ? resist(distance, left, giveLeft) : 0);
          else row.translation.set(hasRight ? resist(distance, right, giveRight) : 0);
        })
        .onEnd(({ velocityX }, wasReleased) => {
          const position = row.translation.get();
          const side = sideUncoveredBy(position);
          const laidOut = row.widths.get()[side];
          const width = laidOut ?? 0;
          const velocity = wasReleased && position !== 0 ? velocityX / friction : 0;
          const projected = (position + velocity * PROJECTION_SECONDS) * Math.sign(position);
          const opens = laidOut !== 0 && projected > width / 2;
          // A fling must not carry the row far past its actions, nor past its place when it shuts.
          const room = opens ? Math.max(0, width - Math.abs(position)) : Math.abs(position);
          const speed = Math.min(Math.abs(velocity), room / PROJECTION_SECONDS);
          settle(opens ? side : null, Math.sign(velocity) * speed);
        })
        .onFinalize(() => {
          row.isHeld.set(false);
          if (!row.openSide.get() && row.translation.get() === 0) scheduleOnRN(setState, 'shut');
        }),
    [enabled, friction, giveLeft, giveRight, hasLeft, hasRight, onOpenDrag, row, setState, settle],
  );

  const close = useStableCallback(() => {
    if (state !== 'shut') scheduleOnUI(settle, null, 0);
  });

  const setWidth = (side: SwipeSide, width: number) =>
    scheduleOnUI(() => {
      row.widths.set({ ...row.widths.get(), [side]: width });
      // A quick flick can end before the actions have been laid out.
      if (row.openSide.get() === side) settle(width > 0 ? side : null, 0);
    });

  return { close, gesture, setWidth, state, translation: row.translation, widths: row.widths };
}

export type SwipeMotion = ReturnType<typeof useSwipeMotion>;
