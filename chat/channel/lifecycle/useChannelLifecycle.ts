import { useEffect, useLayoutEffect, useMemo } from 'react';
import type { ChatChannel, DravelChat } from '../../../clients/chat';
import { useStableCallback } from '../../root/useStableCallback';
import { ReadTracker } from '../reading/ReadTracker';
import { useJumpToFirstUnread } from '../useJumpToFirstUnread';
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

/** Opens the channel that a screen shows. */
export function useChannelLifecycle(options: LifecycleOptions) {
  const { channel, client, initialScrollToFirstUnreadMessage, initializeOnMount, markReadOnMount } = options;
  const jumpToFirstUnread = useJumpToFirstUnread('Channel');
  const readTracker = useMemo(() => channel && new ReadTracker(channel), [channel]);

  const opensAtFirstUnread = (opened: ChatChannel) =>
    initialScrollToFirstUnreadMessage &&
    Boolean(client.userId) &&
    !hasFocus(opened) &&
    opened.countUnread() > 0;

  const open = useStableCallback(async (opened: ChatChannel, reading: ReadTracker, left: AbortSignal) => {
    const paginator = opened.messagePaginator;
    applyPageSize(opened);
    if (!isLoaded(opened)) {
      if (initializeOnMount) await loadChannel(opened);
      if (!left.aborted && !hasFirstPage(paginator)) await untilFirstPage(paginator, left);
      if (left.aborted) return;
    }
    // Counted only now: a channel that is not loaded yet knows of no unread messages.
    // Strict mode opens a chat twice, and the first time may have marked it read.
    if (!reading.isOpen) paginator.seedUnreadSnapshot();
    const beginsAbove = opensAtFirstUnread(opened);
    const isFound = beginsAbove && (await jumpToFirstUnread(opened));
    // Only a list can tell when the reader has come to the other unread messages.
    const due = !beginsAbove || (isFound && !reading.hasList) ? 'at once' : 'once seen';
    if (!left.aborted) reading.report({ due: markReadOnMount ? due : undefined, type: 'opened' });
  });

  // Before painting, so that a loaded chat has its unread separator in its first frame.
  useLayoutEffect(() => {
    if (!channel || !readTracker) return;
    if (channel.isProvisional) return readTracker.report({ type: 'opened' });
    const visit = new AbortController();
    void open(channel, readTracker, visit.signal);
    return () => visit.abort();
  }, [channel, open, readTracker]);

  useEffect(() => readTracker?.follow(), [readTracker]);
  useEffect(() => channel?.activate(), [channel]);
  useRecovery(client, channel);

  const hasPendingInitialTargetLoad = useStableCallback(() =>
    Boolean(channel && (hasFocus(channel) || opensAtFirstUnread(channel))),
  );
  return { hasPendingInitialTargetLoad, readTracker };
}

function useRecovery(client: DravelChat, channel?: ChatChannel) {
  useEffect(() => {
    if (!channel) return;
    const paginator = channel.messagePaginator;
    const subscription = client.on('connection.recovered', () => {
      const hasFailed = !hasFirstPage(paginator) && paginator.state.getLatestValue().lastQueryError;
      if (hasFailed && client.connectionRecovery.config.enabled) retryFirstPage(channel);
    });
    return () => subscription.unsubscribe();
  }, [channel, client]);
}
