import { type RefObject, useEffect, useRef } from 'react';
import type { Message } from '../../../clients/chat';
import { useStableCallback } from '../../root/useStableCallback';

/** The check answers yes once for each own message that arrives as the newest; one that a removal uncovers is not new. */
export function useShouldScrollToRecentOnNewOwnMessage(
  messages: Message[],
  userId?: string,
): RefObject<() => boolean> {
  const checked = useRef<Message[]>(undefined);

  useEffect(() => {
    if (messages.length > 0) checked.current ??= messages;
  }, [messages]);

  return useRef(
    useStableCallback(() => {
      const newest = messages.at(-1);
      const before = checked.current;
      if (!newest || !before) return false;
      checked.current = messages;
      return newest.user?.id === userId && !before.some(({ id }) => id === newest.id);
    }),
  );
}
