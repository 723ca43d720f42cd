import { useEffect, useMemo } from 'react';
import type { Message, MessagePaginator, MessagePaginatorState } from '../../../clients/chat';
import { useStableCallback } from '../../root/useStableCallback';
import { useStateStore } from '../../root/useStateStore';
import { useRAFCoalescedValue } from '../../root/view-hooks/useRAFCoalescedValue';

const NO_MESSAGES: Message[] = [];
/** The oldest share of a bounded window, in which the reader must not lose rows. */
const FAR_END_SHARE = 0.2;

const selectItems = ({ items }: MessagePaginatorState) => items;
const selectWindowSize = ({ maxLoadedItems }: { maxLoadedItems?: number }) => maxLoadedItems;

interface VisibleRows {
  /** Row 0 is the newest message. */
  inverted?: boolean;
  viewableItems?: { index: number | null }[];
}

/** Keeps a bounded window from dropping its oldest messages while the reader looks at them. */
export function usePrunableMessageList({ paginator }: { paginator: MessagePaginator }) {
  const maxLoadedItems = useStateStore(paginator.configState, selectWindowSize);

  const viewabilityChangedCallback = useStableCallback(
    ({ inverted = true, viewableItems = [] }: VisibleRows) => {
      const indices = viewableItems.flatMap(({ index }) => index ?? []);
      if (!maxLoadedItems || indices.length === 0) return;
      const rowsToFarEnd = inverted ? maxLoadedItems - 1 - Math.max(...indices) : Math.min(...indices);
      paginator.setPruningSuspended(rowsToFarEnd <= FAR_END_SHARE * maxLoadedItems);
    },
  );

  useEffect(() => () => paginator.setPruningSuspended(false), [paginator]);

  return { maxLoadedItems, viewabilityChangedCallback };
}

/** The loaded messages: `rawMessageList` oldest first, `processedMessageList` newest first unless `isFlashList`. */
export function useMessageList({
  isFlashList = false,
  isLiveStreaming = false,
  paginator,
}: {
  isFlashList?: boolean;
  isLiveStreaming?: boolean;
  paginator: MessagePaginator;
}) {
  const rawMessageList = useStateStore(paginator.state, selectItems) ?? NO_MESSAGES;
  const ordered = useMemo(
    () => (isFlashList ? rawMessageList : [...rawMessageList].reverse()),
    [isFlashList, rawMessageList],
  );
  const processedMessageList = useRAFCoalescedValue(ordered, isLiveStreaming);
  const { maxLoadedItems, viewabilityChangedCallback } = usePrunableMessageList({ paginator });
  return useMemo(
    () => ({ maxLoadedItems, processedMessageList, rawMessageList, viewabilityChangedCallback }),
    [maxLoadedItems, processedMessageList, rawMessageList, viewabilityChangedCallback],
  );
}
