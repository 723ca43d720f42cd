import { useEffect, useLayoutEffect } from 'react';
import type { ChatChannel, DravelChat } from '../../../clients/chat';
import { appState } from '../../../platform';
import { useStableCallback } from '../../root/useStableCallback';
import { useJumpToFirstUnread } from '../useJumpToFirstUnread';
import { markChannelRead } from '../useMarkRead';
import {
  applyPageSize,
  hasFirstPage,
  isLoaded,
  loadChannel,
  retryFirstPage,
  untilFirstPage,
} from './loadChannel';

export interface ChannelOpening {
  /** Opens at the first unread message, not at the newest. */
  initialScrollToFirstUnreadMessage: boolean;
  /** Watches and loads the channel; turn it off where the app does that itself. */
  initializeOnMount: boolean;
  markReadOnMount: boolean;
}

interface LifecycleOptions extends ChannelOpening {
  channel?: ChatChannel;
  client: DravelChat;
}

const KEEP_UNREAD_MARKS = { updateChannelUnreadState: false };

const hasFocus = ({ messagePaginator }: ChatChannel) =>
  Boolean(messagePaginator.messageFocusSignal.getLatestValue().signal);

/** Not while nobody looks, the newest messages are out of reach, or the user has marked messages unread. */
const mayCatchUp = ({ messagePaginator }: ChatChannel) =>
  appState.isActive() &&
  !messagePaginator.hasMoreHead &&
  !messagePaginator.unreadStateSnapshot.getLatestValue().firstUnreadMessageId;

/** Opens the channel that a screen shows, and keeps its read state current for as long as it is shown. */
export function useChannelLifecycle(options: LifecycleOptions) {
  const { channel, client, initialScrollToFirstUnreadMessage, initializeOnMount, markReadOnMount } = options;
  const jumpToFirstUnread = useJumpToFirstUnread('Channel');

  const opensAtFirstUnread = (opened: ChatChannel) =>
    initialScrollToFirstUnreadMessage &&
    Boolean(client.userId) &&
    !hasFocus(opened) &&
    opened.countUnread() > 0;

  const open = useStableCallback(async (opened: ChatChannel, left: AbortSignal) => {
    const paginator = opened.messagePaginator;
    applyPageSize(opened);
    if (initializeOnMount && !isLoaded(opened)) {
      await loadChannel(opened);
      if (!left.aborted && !hasFirstPage(paginator)) await untilFirstPage(paginator, left);
      if (left.aborted) return;
    }
    // Counted only now: a channel that is not loaded yet knows of no unread messages.
    const hasUnread = opened.countUnread() > 0;
    paginator.seedUnreadSnapshot();
    if (opensAtFirstUnread(opened)) await jumpToFirstUnread(opened);
    const isSeen = !left.aborted && appState.isActive();
    if (hasUnread && markReadOnMount && isSeen) markChannelRead(opened, KEEP_UNREAD_MARKS);
  });

  // Before painting, so that a loaded chat has its unread separator in its first frame.
  useLayoutEffect(() => {
    if (!channel || channel.isProvisional) return;
    const visit = new AbortController();
    void open(channel, visit.signal);
    return () => visit.abort();
  }, [channel, open]);

  useEffect(() => channel?.activate(), [channel]);
  useCatchUp(options);

  const hasPendingInitialTargetLoad = useStableCallback(() =>
    Boolean(channel && (hasFocus(channel) || opensAtFirstUnread(channel))),
  );
  return { hasPendingInitialTargetLoad };
}

/** Makes up for the time in which the connection was down or the app was away. */
function useCatchUp({ channel, client, markReadOnMount }: LifecycleOptions) {
  useEffect(() => {
    if (!channel) return;
    const { unsubscribe } = client.on('connection.recovered', () => {
      if (!client.connectionRecovery.config.enabled) return;
      const paginator = channel.messagePaginator;
      if (!hasFirstPage(paginator) && paginator.state.getLatestValue().lastQueryError)
        retryFirstPage(channel);
      else if (mayCatchUp(channel)) markChannelRead(channel);
    });
    return unsubscribe;
  }, [channel, client]);

  useEffect(() => {
    if (!channel || !markReadOnMount) return;
    return appState.onActive(() => {
      if (channel.countUnread() > 0 && mayCatchUp(channel)) markChannelRead(channel, KEEP_UNREAD_MARKS);
    });
  }, [channel, markReadOnMount]);
}
