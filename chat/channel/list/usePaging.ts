import { useEffect, useRef } from 'react';
import type { NativeScrollEvent, NativeSyntheticEvent } from 'react-native';
import type { MessagePaginator, MessagePaginatorState } from '../../../clients/chat';
import { useStableCallback } from '../../root/useStableCallback';
import { useStateStore } from '../../root/useStateStore';
import { useMessageListPagination } from './useMessageListPagination';

export type ScrollEvent = NativeSyntheticEvent<NativeScrollEvent>;

/** What the list draws ahead, and what a fling covers while a page is on its way. */
const SCREENS_AHEAD = 8;
/** A bounded window drops at one end what it gains at the other, so it pages only at its very ends. */
const BOUNDED_REACH = 100;
const SHORT_CONTENT_DELAY_MS = 500;

const selectIsEmptied = ({ hasMoreHead, isLoading, items, lastQueryError }: MessagePaginatorState) =>
  hasMoreHead && !items?.length && !isLoading && !lastQueryError;

/** Decides when the list asks for a page. */
export function usePaging(paginator: MessagePaginator, isBounded: boolean) {
  const { loadMore, loadMoreRecent, ...flags } = useMessageListPagination(paginator);
  const shortContentTimer = useRef<ReturnType<typeof setTimeout>>(undefined);

  const pageOnDrag = useStableCallback(({ nativeEvent }: ScrollEvent) => {
    const { contentOffset, contentSize, layoutMeasurement } = nativeEvent;
    const reach = isBounded ? BOUNDED_REACH : SCREENS_AHEAD * layoutMeasurement.height;
    if (contentOffset.y < reach) void loadMoreRecent();
    if (contentSize.height - layoutMeasurement.height - contentOffset.y < reach) void loadMore();
  });

  // After a failure only a drag asks again, or every frame of scrolling would.
  const pageOnScroll = useStableCallback((event: ScrollEvent) => {
    if (!paginator.state.getLatestValue().lastQueryError) pageOnDrag(event);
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
