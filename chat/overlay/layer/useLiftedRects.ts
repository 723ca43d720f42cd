import { useLayoutEffect } from 'react';
import { makeMutable } from 'react-native-reanimated';
import type { OverlayRect } from '../../root/contexts/MessageOverlayContexts';
import { registerOverlaySharedValueController } from '../../root/overlay/overlayStore';
import { useLazyRef } from '../../root/view-hooks/useLazyRef';

const absentRect = () => makeMutable<OverlayRect | undefined>(undefined);

const createRects = () => ({
  bottomH: absentRect(),
  /** How far the message's place in the list has moved down since it was measured. */
  closeCorrectionY: makeMutable(0),
  messageH: absentRect(),
  topH: absentRect(),
});

export type LiftedRects = ReturnType<typeof createRects>;

/** What the opener reports, as values that animations follow without a redraw. */
export function useLiftedRects(): LiftedRects {
  const rects = useLazyRef(createRects).current;

  useLayoutEffect(() => {
    const { bottomH, closeCorrectionY, messageH, topH } = rects;
    // Summed here: on a phone a shared value that was just set still reads as its old self.
    let correction = 0;
    const setCorrection = (distance: number) => {
      correction = distance;
      closeCorrectionY.set(distance);
    };
    return registerOverlaySharedValueController({
      incrementCloseCorrectionY: (distance) => setCorrection(correction + distance),
      reset() {
        for (const rect of [bottomH, messageH, topH]) rect.set(undefined);
        setCorrection(0);
      },
      resetCloseCorrectionY: () => setCorrection(0),
      setBottomH: (rect) => bottomH.set(rect),
      setMessageH: (rect) => messageH.set(rect),
      setTopH: (rect) => topH.set(rect),
    });
  }, [rects]);

  return rects;
}
