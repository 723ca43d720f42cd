import { useLayoutEffect } from 'react';
import { useAnimatedReaction, useDerivedValue, useSharedValue, withSpring } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { finalizeCloseOverlay, overlayStore } from '../../root/overlay/overlayStore';
import { solvePlacement } from './geometry';
import type { LiftedRects } from './useLiftedRects';
import { useOverlayBounds } from './useOverlayBounds';

export type Phase = 'closing' | 'idle' | 'open';

/** A spring runs half as long again as the duration that it is given. */
const springOf = (ms: number) => ({ duration: ms / 1.5 });
const SPRING = springOf(300);
const FADE_IN = springOf(400);

/** On a phone the call is queued, and another message may have been lifted meanwhile. */
function finishClose() {
  if (overlayStore.getLatestValue().closing) finalizeCloseOverlay();
}

/** Springs the backdrop, the message and its items towards where the phase wants them, and ends a close. */
export function useLiftMotion(phase: Phase, { bottomH, closeCorrectionY, messageH, topH }: LiftedRects) {
  const bounds = useOverlayBounds();
  const backdrop = useSharedValue(0);
  const closeCoverOpacity = useSharedValue(0);
  const scrollY = useSharedValue(0);
  const shiftOfMessage = useSharedValue(0);
  const shiftOfTop = useSharedValue(0);
  const shiftOfBottom = useSharedValue(0);
  const phaseNow = useSharedValue(phase);
  const placement = useDerivedValue(() => solvePlacement(bounds, messageH.get(), topH.get(), bottomH.get()));

  useLayoutEffect(() => {
    phaseNow.set(phase);
    closeCoverOpacity.set(phase === 'closing' ? withSpring(1, SPRING) : 0);
    if (phase === 'open') backdrop.set(withSpring(1, FADE_IN));
    if (phase === 'closing') {
      backdrop.set(
        withSpring(0, SPRING, (finished) => {
          if (finished) scheduleOnRN(finishClose);
        }),
      );
    }
    if (phase === 'idle') {
      for (const value of [backdrop, scrollY, shiftOfBottom, shiftOfMessage, shiftOfTop]) value.set(0);
    }
  }, [backdrop, closeCoverOpacity, phase, phaseNow, scrollY, shiftOfBottom, shiftOfMessage, shiftOfTop]);

  useAnimatedReaction(
    () => {
      const home = closeCorrectionY.get();
      const { bottomShiftY, messageShiftY } = placement.get();
      if (phaseNow.get() === 'idle') return undefined;
      return phaseNow.get() === 'open'
        ? { bottom: bottomShiftY, message: messageShiftY, top: messageShiftY }
        : { bottom: home, message: home + scrollY.get(), top: home };
    },
    (to, before) => {
      if (!to) return;
      if (to.bottom !== before?.bottom) shiftOfBottom.set(withSpring(to.bottom, SPRING));
      if (to.message !== before?.message) shiftOfMessage.set(withSpring(to.message, SPRING));
      if (to.top !== before?.top) shiftOfTop.set(withSpring(to.top, SPRING));
    },
    [],
  );

  return { backdrop, closeCoverOpacity, placement, scrollY, shiftOfBottom, shiftOfMessage, shiftOfTop };
}

export type LiftMotion = ReturnType<typeof useLiftMotion>;
