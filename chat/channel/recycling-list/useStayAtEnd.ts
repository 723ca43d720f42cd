import { useEffect, useRef } from 'react';
import { overlayStore } from '../../root/overlay/overlayStore';
import { useStableCallback } from '../../root/useStableCallback';
import { IN_SIGHT_WITHIN } from '../list/useNewestEnd';
import type { ScrollEvent } from '../list/usePaging';
import type { RecyclingListRef } from './types';

/** The list is at rest when neither its place nor its rows have changed for this long. */
const REST_MS = 150;
/** Offsets and heights are rounded apart. */
const ROUNDING = 2;

/**
 * The package decides once for each change whether to glide to the end. Whatever cuts that glide short, such as a row
 * that grows meanwhile, leaves the list there, and who stood at its end would miss what comes next.
 */
export function useStayAtEnd(list: RecyclingListRef, followsNewRows: boolean, isJumping: () => boolean) {
  const last = useRef({ contentHeight: 0, height: 0, isAtEnd: false, y: 0 }).current;
  const contentHeight = useRef(0);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(timer.current), []);

  const shortfall = () => contentHeight.current - last.height - last.y;
  const isShort = () => shortfall() > ROUNDING;

  const complete = useStableCallback(() => {
    const isHeld = !followsNewRows || isJumping() || overlayStore.getLatestValue().id !== undefined;
    if (last.isAtEnd && isShort() && !isHeld)
      list.current?.getNativeScrollRef()?.scrollToEnd({ animated: true });
    // What it told on the way was passed over.
    else list.current?.recomputeViewableItems();
  });

  function awaitRest() {
    clearTimeout(timer.current);
    timer.current = setTimeout(complete, REST_MS);
  }

  return {
    /** Whether it glides to new rows. */
    isFollowing: () => followsNewRows && last.isAtEnd && shortfall() > IN_SIGHT_WITHIN,
    goToEnd: useStableCallback(() => {
      last.isAtEnd = true;
      list.current?.scrollToEnd({ animated: true });
    }),
    noteContentHeight: useStableCallback((_width: number, height: number) => {
      contentHeight.current = height;
      awaitRest();
    }),
    noteScroll: useStableCallback(({ nativeEvent }: ScrollEvent) => {
      const { contentOffset, contentSize, layoutMeasurement } = nativeEvent;
      // The package moves the list up only by as much as its rows have shrunk. Any farther it is the reader who goes.
      const hasClimbed = last.y - contentOffset.y > Math.max(0, last.contentHeight - contentSize.height);
      contentHeight.current = contentSize.height;
      last.contentHeight = contentSize.height;
      last.height = layoutMeasurement.height;
      last.y = contentOffset.y;
      if (!followsNewRows || isJumping()) last.isAtEnd = false;
      else if (!isShort()) last.isAtEnd = true;
      else if (hasClimbed) last.isAtEnd = false;
      awaitRest();
    }),
  };
}
