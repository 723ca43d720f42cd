import { useEffect, useRef, useState } from 'react';
import type { Message, MessagePaginator, MessagePaginatorState } from '../../../clients/chat';
import { useStableCallback } from '../../root/useStableCallback';
import { useStateStore } from '../../root/useStateStore';
import type { ListRef, MessageListSettings } from './types';
import { useCatchUpAfterOverlay } from './useCatchUpAfterOverlay';
import { useShouldScrollToRecentOnNewOwnMessage } from './useShouldScrollToRecentOnNewOwnMessage';

const selectHasMoreHead = ({ hasMoreHead }: MessagePaginatorState) => hasMoreHead;

interface Params {
  list: ListRef;
  /** Oldest first. */
  messages: Message[];
  paginator: MessagePaginator;
}

/** Whether the list follows new rows, and the ways back to them: the button, and sending a message. */
export function useNewestEnd(settings: MessageListSettings, { list, messages, paginator }: Params) {
  const { client, disabled, markRead, messageInputHeightStore, thread } = settings;
  const hasMoreHead = useStateStore(paginator.state, selectHasMoreHead);
  const hasNewOwnMessage = useShouldScrollToRecentOnNewOwnMessage(messages, client.userId);
  const [wasAtHead, setWasAtHead] = useState(!hasMoreHead);
  const [isButtonShown, setButtonShown] = useState(false);
  const isJumpingToLatest = useRef(false);
  /** The newest message as it was known while the reader was in history. Paging down to it is no arrival. */
  const rememberedId = useRef<string>(undefined);

  const scrollToNewest = useStableCallback((animated: boolean) => {
    setButtonShown(false);
    // By then the phone's list has taken the new rows.
    setTimeout(() => list.current?.scrollToOffset({ animated, offset: 0 }));
  });

  useEffect(() => {
    setWasAtHead(!hasMoreHead);
    if (messages.length === 0) return;
    if (hasMoreHead) {
      rememberedId.current = paginator.latestMessage?.id;
      setButtonShown(true);
      return;
    }
    const hasJustSent = hasNewOwnMessage.current() && messages.at(-1)?.id !== rememberedId.current;
    if (isJumpingToLatest.current) scrollToNewest(false);
    else if (hasJustSent) scrollToNewest(true);
    isJumpingToLatest.current = false;
    rememberedId.current = undefined;
  }, [hasMoreHead, hasNewOwnMessage, messages, paginator, scrollToNewest]);

  useEffect(() => {
    if (disabled) setButtonShown(false);
  }, [disabled]);

  const lastOffset = useRef(0);
  const catchUp = useStableCallback(() => hasMoreHead || scrollToNewest(true));
  useCatchUpAfterOverlay(lastOffset, catchUp);

  const noteOffset = useStableCallback((offset: number) => {
    lastOffset.current = offset;
    const isAway = hasMoreHead || offset > messageInputHeightStore.store.getLatestValue().height;
    setButtonShown(messages.length > 0 && isAway);
  });

  async function jumpToLatest() {
    isJumpingToLatest.current = true;
    const hasJumped = await paginator.jumpToTheLatestMessage().catch((error) => {
      console.warn('Jumping to the latest message failed:', error);
      return false;
    });
    if (!hasJumped) isJumpingToLatest.current = false;
  }

  const scrollToBottom = useStableCallback(async () => {
    if (paginator.hasMoreHead) await jumpToLatest();
    else scrollToNewest(true);
    setButtonShown(false);
    if (!thread) markRead({ updateChannelUnreadState: false });
  });

  // Still off in the draw that brings the newest page, or the list would chase that page to its end.
  return { followsNewRows: wasAtHead && !hasMoreHead, isButtonShown, noteOffset, scrollToBottom };
}
