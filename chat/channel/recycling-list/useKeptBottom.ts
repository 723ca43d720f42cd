import { useRef } from 'react';
import type { LayoutChangeEvent } from 'react-native';
import { bumpOverlayLayoutRevision, overlayStore } from '../../root/overlay/overlayStore';
import { useStableCallback } from '../../root/useStableCallback';
import type { RecyclingListRef } from './types';

/** Setting the offset ends a glide to a new row, so a list this near to its end completes that. */
const GLIDE_REACH = 100;

/** The layout handler that keeps the bottom rows in view when the list's room changes, as for the keyboard. */
export function useKeptBottom(list: RecyclingListRef, followsNewRows: boolean) {
  const lastHeight = useRef(0);
  return useStableCallback(({ nativeEvent: { layout } }: LayoutChangeEvent) => {
    const before = lastHeight.current;
    lastHeight.current = layout.height;
    if (!before) return;
    // A lifted message must land where its row now is.
    bumpOverlayLayoutRevision(layout.height - before);
    const { current } = list;
    const scroller = current?.getNativeScrollRef();
    if (!current || !scroller) return;
    const bottom = current.getAbsoluteLastScrollOffset() + before;
    const rest = current.getChildContainerDimensions().height + current.getFirstItemOffset() - bottom;
    if (followsNewRows && rest < GLIDE_REACH && !overlayStore.getLatestValue().id)
      scroller.scrollToEnd({ animated: false });
    else scroller.scrollTo({ animated: false, x: 0, y: bottom - layout.height });
  });
}
