import { useRef } from 'react';
import type { Insets, PointerEvent as RowPointerEvent, View, ViewStyle } from 'react-native';
import { cancelPress, isRightToLeft } from '../../../platform';
import { useStableCallback } from '../../root/useStableCallback';
import { createStyles } from '../../theme/createStyles';
import { Box } from '../../ui/box/Box';
import { createSwipeMotion, judgeMovement, type SwipeAreaProps, type SwipeMotion } from './swipeMotion';

/** A wide table or a block of code keeps sideways drags for itself. */
function isInSidewaysScroller(target: Element | null, row: unknown): boolean {
  if (!target || target === row) return false;
  const scrolls =
    target.scrollWidth > target.clientWidth && /auto|scroll/.test(getComputedStyle(target).overflowX);
  return scrolls || isInSidewaysScroller(target.parentElement, row);
}

/**
 * A browser knows no hit slop, so an empty element reaches that far from under the row. Its margins take back all of
 * its width: positioned, it would cost each row a paint layer.
 */
function getReachStyle({ bottom = 0, left = 0, right = 0, top = 0 }: Insets, isReversed: boolean) {
  const [start, end] = isReversed ? [right, left] : [left, right];
  return {
    alignSelf: 'stretch',
    marginBottom: -bottom,
    marginEnd: `calc(-100% - ${end}px)`,
    marginStart: -start,
    marginTop: -top,
    width: `calc(100% + ${left + right}px)`,
  } as unknown as ViewStyle;
}

function isWithin(reach: View | null, { clientX, clientY }: PointerEvent) {
  if (!reach) return false;
  const { bottom, left, right, top } = reach.getBoundingClientRect();
  return clientX >= left && clientX <= right && clientY >= top && clientY <= bottom;
}

function followPointer(down: PointerEvent, motion: SwipeMotion, isEnabled: () => boolean) {
  const drag = new AbortController();
  let swipeStartX: number | undefined;

  const finish = (wasReleased: boolean) => {
    drag.abort();
    if (swipeStartX !== undefined) motion.end(wasReleased);
  };
  const follow = ({ clientX, clientY }: PointerEvent) => {
    const intent = judgeMovement(clientX - down.clientX, clientY - down.clientY);
    if (intent === 'scroll' || !isEnabled()) return finish(false);
    if (intent === 'swipe' && swipeStartX === undefined) {
      // Counted from here, so that the row does not jump by the way that it took to decide.
      swipeStartX = clientX;
      cancelPress();
      motion.start();
    }
    if (swipeStartX !== undefined) motion.move(clientX - swipeStartX);
  };

  const on = (type: 'pointercancel' | 'pointermove' | 'pointerup', listener: (event: PointerEvent) => void) =>
    window.addEventListener(type, (event) => event.pointerId === down.pointerId && listener(event), {
      capture: true,
      signal: drag.signal,
    });
  on('pointermove', follow);
  on('pointerup', () => finish(isEnabled()));
  on('pointercancel', () => finish(false));
}

/**
 * Takes a finger's sideways drags, and leaves all others to the list. A mouse selects text, and replies by the menu.
 * The gesture system's detector would add a dozen listeners to every row of a fling; this does nothing until a pointer
 * comes down.
 */
export function SwipeArea({ children, enabled, hitSlop, onMotion, onSwipe, style }: SwipeAreaProps) {
  const styles = useStyles();
  const reach = useRef<View>(null);
  const motion = useRef<SwipeMotion>(undefined);
  // The row may be gone by the end of a drag, as when its message is deleted.
  const isEnabled = useStableCallback(() => enabled && reach.current !== null);

  const onPointerDown = (event: RowPointerEvent) => {
    const down = event.nativeEvent as unknown as PointerEvent;
    if (!enabled || !down.isPrimary || down.button !== 0 || down.pointerType === 'mouse') return;
    // A slop below zero leaves out a part of the row itself.
    if (hitSlop && !isWithin(reach.current, down)) return;
    if (isInSidewaysScroller(down.target as Element, event.currentTarget)) return;
    motion.current ??= createSwipeMotion({ onMotion, onSwipe });
    followPointer(down, motion.current, isEnabled);
  };

  return (
    <Box onPointerDown={onPointerDown} style={[styles.area, style]}>
      <Box ref={reach} style={hitSlop ? getReachStyle(hitSlop, isRightToLeft()) : styles.acrossTheScreen} />
      {children}
    </Box>
  );
}

const useStyles = createStyles(({ screenPadding }) => ({
  acrossTheScreen: getReachStyle({ left: screenPadding, right: screenPadding }, false),
  area: { touchAction: 'pan-y pinch-zoom' } as ViewStyle,
}));
