import { type RefObject, useEffect, useRef } from 'react';
import type { Message } from '../../../clients/chat';
import { useStableCallback } from '../../root/useStableCallback';

/** The check answers yes once for each own message that becomes the newest after the list has opened. */
export function useShouldScrollToRecentOnNewOwnMessage(
  messages: Message[],
  userId?: string,
): RefObject<() => boolean> {
  const handled = useRef<Set<string>>(undefined);

  useEffect(() => {
    if (messages.length > 0) handled.current ??= new Set(messages.map(({ id }) => id));
  }, [messages]);

  return useRef(
    useStableCallback(() => {
      const newest = messages.at(-1);
      if (!newest || newest.user?.id !== userId || !handled.current || handled.current.has(newest.id))
        return false;
      handled.current.add(newest.id);
      return true;
    }),
  );
}
