/*
 * Gives the components below it one pool of audio players and decides when those must fall silent.
 * An interruption pauses all of them, while deleted, removed or edited messages pause only the
 * players whose sound is gone. Message changes come from two sources, the client's events and the
 * shown list's state, and both end in the pool's `pauseMessage`.
 */
import { type PropsWithChildren, useContext, useEffect, useMemo } from 'react';
import type { Message } from '../../../clients/chat';
import { ChannelContext } from '../contexts/ChannelContext';
import { useChatContext } from '../contexts/ChatContext';
import { createScopedContext } from '../contexts/scopedContext';
import { useThreadContext } from '../contexts/ThreadContext';
import { useAtTheEnd } from '../useAtTheEnd';
import { useStateStore } from '../useStateStore';
import { AudioPlayerPool, type AudioPlayerPoolOptions, type AudioPlayerPoolState } from './AudioPlayerPool';
import { onAudioInterrupted } from './interruptAudio';
import { playedAddress } from './playedAddress';

export interface AudioPlayerContextValue {
  /** Absent outside a provider. */
  audioPlayerPool?: AudioPlayerPool;
}

export const AudioPlayerContext = createScopedContext<AudioPlayerContextValue>('AudioPlayerContext');

export const useAudioPlayerContext = () => useContext(AudioPlayerContext);

const silence = (pool: AudioPlayerPool) => pool.clear();

/** With its card gone, nobody could stop what was deleted, or what an edit took out of its message. */
function useSilenceOfTheGone(pool: AudioPlayerPool) {
  const { client } = useChatContext();
  const { channel } = useContext(ChannelContext);
  const { thread } = useThreadContext();
  // In a thread its own list is followed, otherwise the channel's.
  const paginator = (thread ?? channel)?.messagePaginator;
  useEffect(() => {
    // What is passed on are the addresses that may play on. A deleted message keeps none, and an
    // edited one keeps those still attached.
    const follow = ({ attachments = [], id, type }: Message) =>
      pool.pauseMessage(
        id,
        type === 'deleted' ? [] : attachments.map((sound) => playedAddress(client, sound)),
      );
    const subscription = client?.on('all', (event) => {
      // Without a list of kept addresses all players of the message are paused.
      if (event.type === 'message.removed') for (const id of event.message_ids) pool.pauseMessage(id);
      if (event.type === 'message.updated') follow(event.message);
    });
    // An own change shows at once, and without a connection its event comes much later.
    let known = new Set<Message>();
    const stopFollowing = paginator?.state.subscribe(({ items = [] }) => {
      // Compared by object, so a message is followed again only when the list holds a new object
      // for it.
      for (const message of items) if (!known.has(message)) follow(message);
      known = new Set(items);
    });
    return () => {
      subscription?.unsubscribe();
      stopFollowing?.();
    };
  }, [client, paginator, pool]);
}

/** Nothing plays on once the provider is gone. */
export function AudioPlayerProvider({
  children,
  value: { allowConcurrentAudioPlayback },
}: PropsWithChildren<{ value: AudioPlayerPoolOptions }>) {
  // A changed setting makes a new pool, and the effects below then move over to it.
  const value = useMemo(
    () => ({ audioPlayerPool: new AudioPlayerPool({ allowConcurrentAudioPlayback }) }),
    [allowConcurrentAudioPlayback],
  );
  const { audioPlayerPool: pool } = value;
  useEffect(() => onAudioInterrupted(() => pool.pauseAll()), [pool]);
  useSilenceOfTheGone(pool);
  useAtTheEnd(pool, silence);
  return <AudioPlayerContext value={value}>{children}</AudioPlayerContext>;
}

const selectActive = ({ activeAudioPlayer }: AudioPlayerPoolState) => ({ activeAudioPlayer });

/**
 * Undefined both without a provider and while no player is active, as the pool's null is turned
 * into undefined.
 */
export const useActiveAudioPlayer = () =>
  useStateStore(useAudioPlayerContext().audioPlayerPool?.state, selectActive)?.activeAudioPlayer ?? undefined;
