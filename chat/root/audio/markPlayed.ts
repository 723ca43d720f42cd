import { useEffect } from 'react';
import type { ChatChannel } from '../../../clients/chat';
import type { PlaybackStart } from '../contexts/ChatConfigContext';

/** A mark that fails is not worth telling of: the recording plays all the same. */
export function markPlayedMessage(channel?: ChatChannel, messageId?: string): void {
  if (channel && messageId) channel.markMessagePlayed(messageId).catch(() => {});
}

export function defaultHandlePlaybackStarted({ markPlayed }: PlaybackStart): boolean {
  markPlayed();
  return true;
}

interface MarkPlayedOptions {
  channel?: ChatChannel;
  hasStartedPlayback: boolean;
  messageId?: string;
}

/** For a player of an app's own: marks the message whenever `hasStartedPlayback` turns true. */
export function useMarkMessagePlayed({ channel, hasStartedPlayback, messageId }: MarkPlayedOptions): void {
  useEffect(() => {
    if (hasStartedPlayback) markPlayedMessage(channel, messageId);
  }, [channel, hasStartedPlayback, messageId]);
}
