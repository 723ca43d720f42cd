import { useEffect, useRef } from 'react';
import type { LayoutChangeEvent } from 'react-native';
import { bumpOverlayLayoutRevision, overlayStore } from '../../root/overlay/overlayStore';
import { useStableCallback } from '../../root/useStableCallback';
import type { RecyclingListRef } from './types';

/** Setting the offset ends a glide to a new row, so a list this near to its end completes that. */
const GLIDE_REACH = 100;

/**
 * Keeps the bottom rows in view when the list's room changes, as for the keyboard, or when a floating composer
 * covers more of it. Gives the layout handler.
 */
export function useKeptBottom(list: RecyclingListRef, followsNewRows: boolean, covered: number) {
  const last = useRef({ covered, height: 0 }).current;

  /** By the last measures, since the list has not scrolled for the new ones yet. */
  const shouldStayAtEnd = useStableCallback(() => {
    const { current } = list;
    if (!current || !last.height || !followsNewRows || overlayStore.getLatestValue().id) return false;
    const end = current.getFirstItemOffset() + current.getChildContainerDimensions().height + last.covered;
    return end - current.getAbsoluteLastScrollOffset() - last.height < GLIDE_REACH;
  });

  useEffect(() => {
    if (covered > last.covered && shouldStayAtEnd())
      list.current?.getNativeScrollRef()?.scrollToEnd({ animated: false });
    last.covered = covered;
  }, [covered, last, list, shouldStayAtEnd]);

  return useStableCallback(({ nativeEvent: { layout } }: LayoutChangeEvent) => {
    const before = last.height;
    const staysAtEnd = shouldStayAtEnd();
    last.height = layout.height;
    if (!before) return;
    // A lifted message must land where its row now is.
    bumpOverlayLayoutRevision(layout.height - before);
    const scroller = list.current?.getNativeScrollRef();
    const y = (list.current?.getAbsoluteLastScrollOffset() ?? 0) + before - layout.height;
    if (staysAtEnd) scroller?.scrollToEnd({ animated: false });
    else scroller?.scrollTo({ animated: false, x: 0, y });
  });
}
