import { useEffect, useRef } from 'react';
import type { Message, MessagePaginator } from '../../../clients/chat';
import { useStableCallback } from '../../root/useStableCallback';
import { useMessageListFocus } from '../useMessageListFocus';
import type { RecyclingListRef } from './types';

/** Brings the focused message to the middle of the screen, once for each jump. */
export function useRecyclingFocus(list: RecyclingListRef, paginator: MessagePaginator, messages: Message[]) {
  const { focusedMessageId, focusToken, goToMessage } = useMessageListFocus(paginator);
  const handledToken = useRef<unknown>(undefined);
  const reachedToken = useRef<unknown>(undefined);

  // By id, since a page that arrives between the two scrolls changes the index.
  const scrollTo = useStableCallback(async (messageId: string, animated: boolean) => {
    const index = messages.findIndex(({ id }) => id === messageId);
    if (index >= 0) await list.current?.scrollToIndex({ animated, index, viewPosition: 0.5 });
  });

  useEffect(() => {
    if (!focusedMessageId || focusToken === handledToken.current) return;
    if (!messages.some(({ id }) => id === focusedMessageId)) return;

    async function reach(messageId: string) {
      handledToken.current = focusToken;
      await scrollTo(messageId, true);
      // The first scroll went by estimated heights, and the list's own corrections can cut a glide short.
      await new Promise(requestAnimationFrame);
      paginator.scheduleMessageFocusSignalClear({ token: focusToken });
      await scrollTo(messageId, false);
    }

    const timer = setTimeout(async () => {
      await reach(focusedMessageId).catch(warn);
      // The list tells of its last scroll with the next frame. By then, at rest, it would seem to have fallen short of its end.
      await new Promise(requestAnimationFrame);
      reachedToken.current = focusToken;
      // What it told on the way was passed over.
      list.current?.recomputeViewableItems();
    });
    return () => clearTimeout(timer);
  }, [focusedMessageId, focusToken, list, messages, paginator, scrollTo]);

  const isUnderWay = () => Boolean(focusedMessageId) && reachedToken.current !== focusToken;
  return { goToMessage, isFocused: Boolean(focusedMessageId), isUnderWay };
}

const warn = (error: unknown) => console.warn('Scrolling to the message failed:', error);
