import { useEffect, useLayoutEffect, useRef } from 'react';
import type { ChatChannel, DravelChat } from '../../../clients/chat';
import { appState } from '../../../platform';
import { useStableCallback } from '../../root/useStableCallback';
import { awaitingReader, isOnlyNewestUnread } from '../unseen';
import { useJumpToFirstUnread } from '../useJumpToFirstUnread';
import { isKeptUnread, markChannelRead } from '../useMarkRead';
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

const hasFocus = ({ messagePaginator }: ChatChannel) =>
  Boolean(messagePaginator.messageFocusSignal.getLatestValue().signal);

/** Settles when the app is in front again, or never once `signal` has ended the wait. */
function untilInFront(signal: AbortSignal) {
  return new Promise<void>((resolve) => {
    const stop = appState.onActive(() => {
      stop();
      resolve();
    });
    signal.addEventListener('abort', stop);
  });
}

/** Opens the channel that a screen shows, and keeps its read state current for as long as it is shown. */
export function useChannelLifecycle(options: LifecycleOptions) {
  const { channel, client, initialScrollToFirstUnreadMessage, initializeOnMount, markReadOnMount } = options;
  const jumpToFirstUnread = useJumpToFirstUnread('Channel');

  const opensAtFirstUnread = (opened: ChatChannel) =>
    initialScrollToFirstUnreadMessage &&
    Boolean(client.userId) &&
    !hasFocus(opened) &&
    opened.countUnread() > 0;

  // Strict mode opens a chat twice, and the first time may have marked it read.
  const counted = useRef<ChatChannel>(undefined);

  const open = useStableCallback(async (opened: ChatChannel, left: AbortSignal) => {
    const paginator = opened.messagePaginator;
    applyPageSize(opened);
    // Left from the last visit, it would have the list mark the chat read before its unread messages are counted.
    awaitingReader.delete(paginator);
    if (!isLoaded(opened)) {
      if (initializeOnMount) await loadChannel(opened);
      if (!left.aborted && !hasFirstPage(paginator)) await untilFirstPage(paginator, left);
      if (left.aborted) return;
    }
    // Counted only now: a channel that is not loaded yet knows of no unread messages.
    const hasUnread = opened.countUnread() > 0;
    if (counted.current !== opened) paginator.seedUnreadSnapshot();
    counted.current = opened;
    awaitingReader.delete(paginator);
    const hasArrived = !opensAtFirstUnread(opened) || (await jumpToFirstUnread(opened));
    if (!hasUnread || !markReadOnMount || left.aborted) return;
    // Reading starts the expiry of messages, and these could not even be shown.
    if (!hasArrived) return void awaitingReader.add(paginator);
    if (!appState.isActive()) await untilInFront(left);
    markChannelRead(opened, { updateChannelUnreadState: false });
  });

  // Before painting, so that a loaded chat has its unread separator in its first frame.
  useLayoutEffect(() => {
    if (!channel || channel.isProvisional) return;
    const visit = new AbortController();
    void open(channel, visit.signal);
    return () => visit.abort();
  }, [channel, open]);

  useEffect(() => channel?.activate(), [channel]);
  useRecovery(client, channel);

  const hasPendingInitialTargetLoad = useStableCallback(() =>
    Boolean(channel && (hasFocus(channel) || opensAtFirstUnread(channel))),
  );
  return { hasPendingInitialTargetLoad };
}

/** Makes up for the time in which the connection was down. A reader further up is left to the list. */
function useRecovery(client: DravelChat, channel?: ChatChannel) {
  useEffect(() => {
    if (!channel) return;
    const paginator = channel.messagePaginator;
    const subscription = client.on('connection.recovered', () => {
      if (!client.connectionRecovery.config.enabled) return;
      const hasFailed = !hasFirstPage(paginator) && paginator.state.getLatestValue().lastQueryError;
      const seesAll = paginator.isViewingLive && !paginator.hasMoreHead && isOnlyNewestUnread(channel);
      if (hasFailed) retryFirstPage(channel);
      else if (seesAll && !isKeptUnread(channel)) markChannelRead(channel);
    });
    return () => subscription.unsubscribe();
  }, [channel, client]);
}
