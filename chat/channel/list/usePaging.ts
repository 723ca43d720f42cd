import { useEffect, useRef } from 'react';
import type { NativeScrollEvent, NativeSyntheticEvent } from 'react-native';
import type { MessagePaginator, MessagePaginatorState } from '../../../clients/chat';
import { useStableCallback } from '../../root/useStableCallback';
import { useStateStore } from '../../root/useStateStore';
import { useMessageListPagination } from './useMessageListPagination';

export type ScrollEvent = NativeSyntheticEvent<NativeScrollEvent>;

/** What the list draws ahead, and what a fling covers while a page is on its way. */
const SCREENS_AHEAD = 8;
/**
 * A bounded window drops at one end what it gains at the other, and a recycling list must correct its offset for
 * every older page, so these page only at their very ends.
 */
const SHORT_REACH = 100;
const SHORT_CONTENT_DELAY_MS = 500;

const selectIsEmptied = ({ hasMoreHead, isLoading, items, lastQueryError }: MessagePaginatorState) =>
  hasMoreHead && !items?.length && !isLoading && !lastQueryError;

/** How far the screen is from either end of the rows. */
export function distancesOf({ nativeEvent }: ScrollEvent, isFlashList: boolean) {
  const { contentOffset, contentSize, layoutMeasurement } = nativeEvent;
  const { y } = contentOffset;
  const rest = contentSize.height - layoutMeasurement.height - y;
  return isFlashList ? { toNewest: rest, toOldest: y } : { toNewest: y, toOldest: rest };
}

/** Decides when the list asks for a page. */
export function usePaging(
  paginator: MessagePaginator,
  { isBounded, isFlashList }: { isBounded: boolean; isFlashList: boolean },
) {
  const { loadMore, loadMoreRecent, ...flags } = useMessageListPagination(paginator);
  const shortContentTimer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const wasInReach = useRef(false);

  function loadsInReach(event: ScrollEvent) {
    const { toNewest, toOldest } = distancesOf(event, isFlashList);
    const reach =
      isBounded || isFlashList ? SHORT_REACH : SCREENS_AHEAD * event.nativeEvent.layoutMeasurement.height;
    return [...(toNewest < reach ? [loadMoreRecent] : []), ...(toOldest < reach ? [loadMore] : [])];
  }

  const pageOnDrag = useStableCallback((event: ScrollEvent) => {
    for (const load of loadsInReach(event)) void load();
  });

  // After a failure only a drag or coming back into reach asks again, or every frame of scrolling would.
  const pageOnScroll = useStableCallback((event: ScrollEvent) => {
    if (!wasInReach.current || !paginator.state.getLatestValue().lastQueryError) pageOnDrag(event);
    wasInReach.current = loadsInReach(event).length > 0;
  });

  /** Content that doesn't fill the screen can't be dragged. */
  const pageIfShort = useStableCallback((isShort: () => boolean) => {
    clearTimeout(shortContentTimer.current);
    shortContentTimer.current = setTimeout(() => isShort() && loadMore(), SHORT_CONTENT_DELAY_MS);
  });

  useEffect(() => () => clearTimeout(shortContentTimer.current), []);

  // When all that a reader in history saw has gone by age, there is no list left to drag.
  const isEmptied = useStateStore(paginator.state, selectIsEmptied);
  useEffect(() => {
    if (isEmptied) void loadMoreRecent();
  }, [isEmptied, loadMoreRecent]);

  return { ...flags, pageIfShort, pageOnDrag, pageOnScroll };
}
