import { useEffect, useRef } from 'react';
import type { FocusSignal, Message, MessagePaginator } from '../../clients/chat';
import { useMessagesContext } from '../root/contexts/MessagesContext';
import { useThreadContext } from '../root/contexts/ThreadContext';
import { useStableCallback } from '../root/useStableCallback';
import { useStateStore } from '../root/useStateStore';
import { useOpenThreadAtMessage } from './useOpenThreadAtMessage';

/** How many milliseconds a message stays highlighted after a jump has reached it. */
export const DEFAULT_HIGHLIGHT_DURATION = 3000;

const selectSignal = ({ signal }: { signal?: FocusSignal }) => signal;

/** Strict mode ends an effect and starts it again at once, which must not cost the focus that a screen opens with. */
function useFocusRelease(paginator?: MessagePaginator) {
  const shown = useRef<MessagePaginator>(undefined);
  useEffect(() => {
    shown.current = paginator;
    return () => {
      shown.current = undefined;
      queueMicrotask(() => {
        if (shown.current !== paginator) paginator?.clearMessageFocusSignal();
      });
    };
  }, [paginator]);
}

/** The message that a list is to bring into view, and the operation by which its rows ask for one. */
export function useMessageListFocus(paginator?: MessagePaginator) {
  const { onAlsoSentToChannelHeaderPress } = useMessagesContext();
  const { thread } = useThreadContext();
  const openThreadAtMessage = useOpenThreadAtMessage();
  const signal = useStateStore(paginator?.messageFocusSignal, selectSignal);

  useFocusRelease(paginator);

  const goToMessage = useStableCallback(async (targetedMessageId: string, message?: Message) => {
    const parentId = message?.show_in_channel ? undefined : message?.parent_id;
    if (onAlsoSentToChannelHeaderPress && parentId && parentId !== thread?.id) {
      await openThreadAtMessage({ parentId, targetedMessageId });
    } else {
      await paginator?.jumpToMessage(targetedMessageId, {
        focusReason: 'jump-to-message',
        focusSignalTtlMs: DEFAULT_HIGHLIGHT_DURATION,
      });
    }
  });

  return { focusedMessageId: signal?.messageId, focusToken: signal?.token, goToMessage };
}
