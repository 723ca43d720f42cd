import { useEffect, useRef, useState } from 'react';
import { PixelRatio } from 'react-native';
import type { Message, MessagePaginator, MessagePaginatorState } from '../../../clients/chat';
import { useStableCallback } from '../../root/useStableCallback';
import { useStateStore } from '../../root/useStateStore';
import type { ShownList } from '../reading/ReadTracker';
import type { MessageListSettings } from './types';
import { useCatchUpAfterOverlay } from './useCatchUpAfterOverlay';
import { useShouldScrollToRecentOnNewOwnMessage } from './useShouldScrollToRecentOnNewOwnMessage';

/** So near to its end, a list lacks only what stands below the last words: their bubble's edge, their author and time. */
export const IN_SIGHT_WITHIN = 44 + 16 * PixelRatio.getFontScale();

const selectHasMoreHead = ({ hasMoreHead }: MessagePaginatorState) => hasMoreHead;

interface Params {
  /** Those that are drawn, oldest first. */
  messages: Message[];
  paginator: MessagePaginator;
  /** Whether the rows that are drawn go down to the newest message. */
  reachesHead: boolean;
  shownList: ShownList;
  scrollToNewest: (animated: boolean) => void;
}

/** Whether the list follows new rows, and the ways back to them: the button, and sending a message. */
export function useNewestEnd(
  settings: MessageListSettings,
  { messages, paginator, reachesHead, shownList, ...list }: Params,
) {
  const { client, disabled, messageInputHeightStore } = settings;
  const hasMoreHead = useStateStore(paginator.state, selectHasMoreHead);
  const hasNewOwnMessage = useShouldScrollToRecentOnNewOwnMessage(messages, client.userId);
  const [wasAtHead, setWasAtHead] = useState(reachesHead);
  const [isAway, setAway] = useState(false);
  const isJumpingToLatest = useRef(false);
  /** The newest message as it was known while the reader was in history. Paging down to it is no arrival. */
  const rememberedId = useRef<string>(undefined);

  const scrollToNewest = useStableCallback((animated: boolean) => {
    setAway(false);
    list.scrollToNewest(animated);
  });

  useEffect(() => setWasAtHead(reachesHead), [reachesHead]);

  useEffect(() => {
    if (messages.length === 0) return;
    if (!reachesHead) {
      rememberedId.current = paginator.latestMessage?.id;
      return;
    }
    const hasJustSent = hasNewOwnMessage.current() && messages.at(-1)?.id !== rememberedId.current;
    if (isJumpingToLatest.current) scrollToNewest(false);
    else if (hasJustSent) scrollToNewest(true);
    isJumpingToLatest.current = false;
    rememberedId.current = undefined;
  }, [hasNewOwnMessage, messages, paginator, reachesHead, scrollToNewest]);

  useEffect(() => {
    if (disabled) setAway(false);
  }, [disabled]);

  const lastOffset = useRef(0);
  const catchUp = useStableCallback(() => hasMoreHead || scrollToNewest(true));
  useCatchUpAfterOverlay(lastOffset, catchUp);

  const noteOffset = useStableCallback((offset: number) => {
    lastOffset.current = offset;
    setAway(offset > messageInputHeightStore.store.getLatestValue().height);
    shownList.noteEnd(offset <= IN_SIGHT_WITHIN);
  });

  // A chat can open a little above its newest end, and is there before its composer is measured.
  useEffect(
    () =>
      messageInputHeightStore.store.subscribe(({ height }) => {
        if (lastOffset.current <= height) setAway(false);
      }),
    [messageInputHeightStore],
  );

  // The list goes with its last row, and the next one starts at the newest end without telling so.
  const hasRows = messages.length > 0;
  useEffect(() => {
    if (!hasRows) noteOffset(0);
  }, [hasRows, noteOffset]);

  /** False when the jump failed, or a later one has overtaken it. */
  async function jumpToLatest() {
    isJumpingToLatest.current = true;
    await paginator.jumpToTheLatestMessage().catch((error) => {
      console.warn('Jumping to the latest message failed:', error);
    });
    if (paginator.hasMoreHead) isJumpingToLatest.current = false;
    return !paginator.hasMoreHead;
  }

  const isShown = useRef(false);
  useEffect(() => {
    isShown.current = true;
    return () => {
      isShown.current = false;
    };
  }, []);

  const scrollToBottom = useStableCallback(async () => {
    if (!paginator.hasMoreHead) scrollToNewest(true);
    // Reading starts the expiry of messages, so only arriving counts, and whoever has left meanwhile saw nothing.
    else if (!(await jumpToLatest()) || !isShown.current) return;
    shownList.report({ type: 'went to newest' });
  });

  return {
    // Still off in the draw that brings the newest page, or the list would chase that page to its end.
    followsNewRows: wasAtHead && !hasMoreHead,
    isButtonShown: hasRows && (hasMoreHead || isAway),
    noteOffset,
    scrollToBottom,
  };
}
