import { useLayoutEffect, useRef, useState } from 'react';
import type { FlatList, FlatListProps, NativeScrollEvent, NativeSyntheticEvent } from 'react-native';
import type { ChatChannel, DravelChat } from '../../../clients/chat';
import { useChannelsContext } from '../../root/contexts/ChannelsContext';
import { useChatContext } from '../../root/contexts/ChatContext';
import { useStableCallback } from '../../root/useStableCallback';
import { CHANNEL_ROW_HEIGHT } from '../row/ChannelPreviewView';

type List = FlatList<ChatChannel>;
type RowWindow = Pick<FlatListProps<ChatChannel>, 'getItemLayout'> & { initialNumToRender: number };

// Rows of unknown height can only be passed by drawing them all at once.
const MAX_MEASURED_ROWS_ABOVE = 30;

/** By paginator id. The paginator itself may be made anew with each list. */
const offsets = new WeakMap<DravelChat, Record<string, number>>();

/** The props with which a list opens where the one before it was left, if its rows are there at once. */
export function useKeptPlace(rowCount: number, rowWindow: RowWindow, setList: (list: List | null) => void) {
  const { client } = useChatContext();
  const { id } = useChannelsContext().paginator;
  const { getItemLayout, initialNumToRender } = rowWindow;
  const [start] = useState(() => {
    const y = offsets.get(client)?.[id] ?? 0;
    const row = Math.min(Math.floor(y / CHANNEL_ROW_HEIGHT), Math.max(0, rowCount - initialNumToRender));
    const isInReach = rowCount > 0 && (getItemLayout || row <= MAX_MEASURED_ROWS_ABOVE);
    return y > 0 && isInReach ? { contentOffset: { x: 0, y }, row } : undefined;
  });
  const [hasScrolled, setHasScrolled] = useState(!start);
  const keep = useStableCallback((y: number) => offsets.set(client, { ...offsets.get(client), [id]: y }));

  const list = useRef<List>(null);
  const ref = useStableCallback((instance: List | null) => {
    list.current = instance;
    setList(instance);
  });
  // A browser ignores `contentOffset`.
  useLayoutEffect(() => {
    if (start) list.current?.scrollToOffset({ animated: false, offset: start.contentOffset.y });
    else keep(0);
  }, [keep, start]);

  const onScroll = ({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) => {
    keep(nativeEvent.contentOffset.y);
    if (!hasScrolled) setHasScrolled(true);
  };
  // With a lasting `initialScrollIndex` the list would stay blank after a jump to its very top.
  const firstRows =
    start &&
    !hasScrolled &&
    (getItemLayout
      ? { initialNumToRender: initialNumToRender + 1, initialScrollIndex: start.row }
      : { initialNumToRender: initialNumToRender + 1 + start.row });

  return { ...firstRows, contentOffset: start?.contentOffset, onScroll, ref };
}
