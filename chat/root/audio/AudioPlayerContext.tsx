import { type PropsWithChildren, useContext, useEffect, useMemo } from 'react';
import { useChatContext } from '../contexts/ChatContext';
import { createScopedContext } from '../contexts/scopedContext';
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

/** Nothing plays on once the provider is gone. */
export function AudioPlayerProvider({
  children,
  value: { allowConcurrentAudioPlayback },
}: PropsWithChildren<{ value: AudioPlayerPoolOptions }>) {
  const value = useMemo(
    () => ({ audioPlayerPool: new AudioPlayerPool({ allowConcurrentAudioPlayback }) }),
    [allowConcurrentAudioPlayback],
  );
  const { audioPlayerPool: pool } = value;
  const { client } = useChatContext();
  useEffect(() => onAudioInterrupted(() => pool.pauseAll()), [pool]);
  // With its card gone, nobody could stop what was deleted, or what an edit took out of its message.
  useEffect(() => {
    const subscription = client?.on('all', (event) => {
      if (event.type === 'message.removed') for (const id of event.message_ids) pool.pauseMessage(id);
      if (event.type !== 'message.updated') return;
      const { attachments = [], id, type } = event.message;
      const kept = type === 'deleted' ? [] : attachments.map((sound) => playedAddress(client, sound));
      pool.pauseMessage(id, kept);
    });
    return subscription?.unsubscribe;
  }, [client, pool]);
  useAtTheEnd(pool, silence);
  return <AudioPlayerContext value={value}>{children}</AudioPlayerContext>;
}

const selectActive = ({ activeAudioPlayer }: AudioPlayerPoolState) => ({ activeAudioPlayer });

export const useActiveAudioPlayer = () =>
  useStateStore(useAudioPlayerContext().audioPlayerPool?.state, selectActive)?.activeAudioPlayer ?? undefined;
