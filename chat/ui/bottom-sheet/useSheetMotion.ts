/*
 * Moves the panel through one shared translation, where 0 is fully raised and `maxHeight` is
 * hidden. The phase says who may write it: the opening slide, the resting sheet, a finger or the
 * closing slide. A reaction turns sizes and snap index into a target and moves the panel there,
 * but stands back during a drag or a close. The drag therefore only has to set index and phase
 * when it ends, and the reaction does the rest.
 */
import { useMemo } from 'react';
import { Gesture } from 'react-native-gesture-handler';
import {
  cancelAnimation,
  type DerivedValue,
  Easing,
  type SharedValue,
  useAnimatedReaction,
  useDerivedValue,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { clamp } from '../../../common';
import { cancelPress } from '../../../platform';
import {
  getBottomSheetBaseHeight,
  getBottomSheetSnapPointTranslateY,
  getBottomSheetTopSnapIndex,
  getReleaseTarget,
} from './geometry';

const SLIDE_MS = 250;
const OPEN_OR_CLOSE = { duration: SLIDE_MS, easing: Easing.out(Easing.cubic) };
const SNAP = { duration: SLIDE_MS, easing: Easing.inOut(Easing.ease) };
/**
 * A vertical move within 10 points is not yet a drag, so a slightly unsteady press stays a press.
 */
const DRAG_SLOP = 10;

export interface SheetMotion {
  baseHeight: DerivedValue<number>;
  contentHeight: SharedValue<number | undefined>;
  currentSnapIndex: SharedValue<number>;
  maxHeight: number;
  /** Who moves the panel. Each phase takes it over from the one before, whose slide then never finishes. */
  phase: SharedValue<'opening' | 'open' | 'dragging' | 'closing'>;
  topSnapIndex: DerivedValue<number>;
  translateY: SharedValue<number>;
}

interface SheetSizing {
  enableDynamicSizing: boolean;
  height: number;
  maxHeight: number;
}

/**
 * The phase changes first, so that the reaction yields no target and does not pull the panel back.
 * A slide that something else interrupts ends unfinished, and `onHidden` is not called.
 */
export function slideOut(sheet: SheetMotion, onHidden: () => void) {
  'worklet';
  sheet.phase.set('closing');
  sheet.translateY.set(
    withTiming(sheet.maxHeight, OPEN_OR_CLOSE, (finished) => {
      if (finished) scheduleOnRN(onHidden);
    }),
  );
}

function slideIn(sheet: SheetMotion, target: number, onOpened: () => void) {
  'worklet';
  sheet.translateY.set(
    withTiming(target, OPEN_OR_CLOSE, (finished) => {
      // A size that changes during the opening starts a new slide, which ends this one unfinished.
      // Only the last one opens the sheet.
      if (!finished || sheet.phase.get() !== 'opening') return;
      sheet.phase.set('open');
      scheduleOnRN(onOpened);
    }),
  );
}

function keepSnapPoint(sheet: SheetMotion, target: number) {
  'worklet';
  // When the base grows to the full height, index 1 no longer exists. The target is 0 for either
  // index then, so the panel need not move.
  if (sheet.currentSnapIndex.get() > sheet.topSnapIndex.get()) sheet.currentSnapIndex.set(0);
  // Less than a point off counts as in place, which spares an animation when nothing visible has
  // changed.
  if (Math.abs(sheet.translateY.get() - target) >= 1) sheet.translateY.set(withTiming(target, SNAP));
}

function useSheetValues({ enableDynamicSizing, height, maxHeight }: SheetSizing): SheetMotion {
  const phase = useSharedValue<SheetMotion['phase']['value']>('opening');
  // Starts hidden, by the panel's full height.
  const translateY = useSharedValue(maxHeight);
  const currentSnapIndex = useSharedValue(0);
  const contentHeight = useSharedValue<number | undefined>(undefined);
  const baseHeight = useDerivedValue(() =>
    getBottomSheetBaseHeight({ contentHeight: contentHeight.get(), enableDynamicSizing, height, maxHeight }),
  );
  const topSnapIndex = useDerivedValue(() =>
    getBottomSheetTopSnapIndex({ baseHeight: baseHeight.get(), maxHeight }),
  );
  return useMemo(
    () => ({ baseHeight, contentHeight, currentSnapIndex, maxHeight, phase, topSnapIndex, translateY }),
    [baseHeight, contentHeight, currentSnapIndex, maxHeight, phase, topSnapIndex, translateY],
  );
}

/** Slides the panel in, and then keeps it at its snap point whenever a size or the snap point changes. */
export function useSheetMotion(sizing: SheetSizing, onOpened: () => void) {
  const sheet = useSheetValues(sizing);
  // A reaction listens to every shared value that it captures, and must not capture the translation.
  const { baseHeight, contentHeight, currentSnapIndex, maxHeight, phase } = sheet;
  const { enableDynamicSizing } = sizing;

  useAnimatedReaction(
    () => {
      // With dynamic sizing the slide waits for the first measurement, or it would head for the
      // upper bound and then correct itself.
      const isMeasured = !enableDynamicSizing || contentHeight.get() !== undefined;
      // Reading the phase here makes the reaction run again when a drag ends, even if the snap
      // index is the same as before.
      if (!isMeasured || phase.get() === 'dragging' || phase.get() === 'closing') return null;
      const snapIndex = currentSnapIndex.get();
      return getBottomSheetSnapPointTranslateY({ baseHeight: baseHeight.get(), maxHeight, snapIndex });
    },
    (target, previous) => {
      if (target === null) return;
      if (sheet.phase.get() === 'open') keepSnapPoint(sheet, target);
      else if (target !== previous) slideIn(sheet, target, onOpened);
    },
  );

  return sheet;
}

/**
 * `enabled` is off until lazy content is mounted. A drag during that first slide would cut it
 * short, and the callback that mounts the content would not come.
 */
export function useSheetDrag(sheet: SheetMotion, enabled: boolean, onDraggedOut: () => void) {
  const startY = useSharedValue(0);
  const touchY = useSharedValue(0);

  return useMemo(
    () =>
      Gesture.Pan()
        .enabled(enabled)
        .activeOffsetY([-DRAG_SLOP, DRAG_SLOP])
        .onBegin(({ absoluteY }) => touchY.set(absoluteY))
        .onStart(({ absoluteY }) => {
          sheet.phase.set('dragging');
          cancelAnimation(sheet.translateY);
          // Read after the slide has been stopped, so the drag goes on from where the panel
          // stands, also half-way.
          startY.set(sheet.translateY.get());
          scheduleOnRN(cancelPress, absoluteY > touchY.get() ? 'down' : 'up');
        })
        .onUpdate(({ translationY }) => {
          // `close` can take the panel over while the finger is still down; the rest of the drag
          // is then ignored.
          if (sheet.phase.get() !== 'dragging') return;
          // From 366, a pull of 400 upwards would give -34 and is held at 0.
          sheet.translateY.set(clamp(startY.get() + translationY, 0, sheet.maxHeight));
        })
        .onEnd(({ velocityY }, wasReleased) => {
          if (sheet.phase.get() !== 'dragging') return;
          const target = getReleaseTarget({
            baseHeight: sheet.baseHeight.get(),
            maxHeight: sheet.maxHeight,
            snapIndex: sheet.currentSnapIndex.get(),
            translateY: sheet.translateY.get(),
            // A drag that the system took away, as for a list that began to scroll, is no fling.
            velocity: wasReleased ? velocityY : 0,
          });
          if (target === 'close') return slideOut(sheet, onDraggedOut);
          // The index is set before the phase, so that the reaction to 'open' finds the new snap
          // point.
          sheet.currentSnapIndex.set(target);
          sheet.phase.set('open');
        }),
    [enabled, onDraggedOut, sheet, startY, touchY],
  );
}
