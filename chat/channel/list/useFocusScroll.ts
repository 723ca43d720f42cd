import { useEffect, useLayoutEffect, useRef } from 'react';
import type { Message, MessagePaginator } from '../../../clients/chat';
import { useStableCallback } from '../../root/useStableCallback';
import { useMessageListFocus } from '../useMessageListFocus';
import type { ListRef } from './types';

/** In a row, and without a further row being laid out. */
const MAX_RETRIES = 10;
/** Time for the list to lay out the rows around the estimated place. */
const RETRY_DELAY_MS = 100;

interface Miss {
  averageItemLength: number;
  highestMeasuredFrameIndex: number;
  index: number;
}

interface Attempt {
  /** The farthest row that the list had laid out at the last try. */
  farthest: number;
  messageId: string;
  retries: number;
  timer?: ReturnType<typeof setTimeout>;
  token: unknown;
}

/** Brings the focused message to the middle of the screen, once for each jump. Takes the messages newest first. */
export function useFocusScroll(list: ListRef, paginator: MessagePaginator, messages: Message[]) {
  const { focusedMessageId, focusToken, goToMessage } = useMessageListFocus(paginator);
  const attempt = useRef<Attempt>(undefined);

  // By id, since pages that arrive between two tries change the index.
  const scrollTo = useStableCallback((messageId: string) => {
    const index = messages.findIndex(({ id }) => id === messageId);
    if (index >= 0) list.current?.scrollToIndex({ animated: true, index, viewPosition: 0.5 });
  });

  // Before the paint, or a page that was loaded for the jump would first flash by at the wrong place.
  useLayoutEffect(() => {
    if (!focusedMessageId) return;
    const isHandled = attempt.current?.messageId === focusedMessageId && attempt.current.token === focusToken;
    if (isHandled || !list.current || !messages.some(({ id }) => id === focusedMessageId)) return;
    clearTimeout(attempt.current?.timer);
    attempt.current = { farthest: 0, messageId: focusedMessageId, retries: 0, token: focusToken };
    scrollTo(focusedMessageId);
    paginator.scheduleMessageFocusSignalClear({ token: focusToken });
  }, [focusedMessageId, focusToken, list, messages, paginator, scrollTo]);

  const stopRetrying = useStableCallback(() => clearTimeout(attempt.current?.timer));
  useEffect(() => stopRetrying, [stopRetrying]);

  /** The phone's list reaches only rows that it has laid out, and lays out only those near the screen. */
  const onScrollToIndexFailed = useStableCallback(
    ({ averageItemLength, highestMeasuredFrameIndex, index }: Miss) => {
      const { current } = attempt;
      list.current?.scrollToOffset({ animated: false, offset: averageItemLength * index });
      if (!current) return;
      current.retries = highestMeasuredFrameIndex > current.farthest ? 1 : current.retries + 1;
      current.farthest = highestMeasuredFrameIndex;
      stopRetrying();
      if (current.retries > MAX_RETRIES) return;
      current.timer = setTimeout(() => scrollTo(current.messageId), RETRY_DELAY_MS);
    },
  );

  return { goToMessage, onScrollToIndexFailed, stopRetrying };
}
