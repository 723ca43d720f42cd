import { useEffect, useMemo, useRef } from 'react';
import type { Message } from '../../../clients/chat';

export interface MessageListItemWithNeighbours {
  /** The newer neighbour. */
  nextMessage?: Message;
  /** The older neighbour. */
  previousMessage?: Message;
  message: Message;
}

type RecordsByKey = ReadonlyMap<string, MessageListItemWithNeighbours>;

export const getMessageListItemCacheKey = ({ created_at, id }: Message, index: number) =>
  id || (created_at ? String(created_at) : `index-${index}`);

/** Takes the messages newest first. A row keeps its record while its message and both neighbours are the same. */
export function buildMessageListWithNeighbours(messages: readonly Message[], earlier: RecordsByKey) {
  const nextDerivedItems = new Map<string, MessageListItemWithNeighbours>();
  const items = messages.map((message, index) => {
    const key = getMessageListItemCacheKey(message, index);
    const nextMessage = messages[index - 1];
    const previousMessage = messages[index + 1];
    const known = earlier.get(key);
    const isUnchanged =
      known?.message === message &&
      known.nextMessage === nextMessage &&
      known.previousMessage === previousMessage;
    const record = isUnchanged ? known : { nextMessage, previousMessage, message };
    nextDerivedItems.set(key, record);
    return record;
  });
  return { items, nextDerivedItems };
}

export function useRowRecords(messages: readonly Message[]): MessageListItemWithNeighbours[] {
  const kept = useRef<RecordsByKey>(new Map());
  const { items, nextDerivedItems } = useMemo(
    () => buildMessageListWithNeighbours(messages, kept.current),
    [messages],
  );
  useEffect(() => {
    kept.current = nextDerivedItems;
  }, [nextDerivedItems]);
  return items;
}
