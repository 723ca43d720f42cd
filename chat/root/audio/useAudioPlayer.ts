import { useCallback, useMemo } from 'react';
import { NOTICE_DURATION_MS } from '../constants';
import { useChatContext } from '../contexts/ChatContext';
import { useTranslationContext } from '../i18n/TranslationContext';
import { useNotificationApi } from '../notifications/useNotificationApi';
import { useAtTheEnd } from '../useAtTheEnd';
import { useStableCallback } from '../useStableCallback';
import { useStateStore } from '../useStateStore';
import type { AudioPlayer, AudioPlayerOptions, AudioPlayerState } from './AudioPlayer';
import { useAudioPlayerContext } from './AudioPlayerContext';

export interface UseAudioPlayerOptions extends Partial<Omit<AudioPlayerOptions, 'onError'>> {
  /** Views that name the same requester and file share one player. */
  requester?: string | null;
}

function useErrorNotice(uri: string) {
  const { client } = useChatContext();
  const { t } = useTranslationContext();
  const { addNotification } = useNotificationApi();
  return useCallback<NonNullable<AudioPlayerOptions['onError']>>(
    ({ errCode, error }) => {
      // Safari takes its files from a page that has rested. The next press plays the service's.
      if (errCode === 'failed-to-start') client?.uploadManager.forgetLocalCopy(uri);
      const message = {
        'failed-to-start': t('audioPlayer.playbackFailed.error', 'Failed to play the recording'),
        'not-playable': t(
          'audioPlayer.formatUnsupported.error',
          'Recording format is not supported and cannot be reproduced',
        ),
        'seek-not-supported': t('audioPlayer.seekUnsupported.error', 'Cannot seek in the recording'),
      }[errCode];
      addNotification({
        message,
        options: {
          duration: NOTICE_DURATION_MS,
          originalError: error ?? new Error(message),
          severity: 'error',
          type: 'browser:audio:playback:error',
        },
        origin: { emitter: 'AudioPlayer' },
      });
    },
    [addNotification, client, t, uri],
  );
}

/** The screen's player of that file, whose failures are told to the member. Nothing outside a channel screen. */
export function useAudioPlayer({
  duration = 0,
  id = '',
  mimeType = '',
  onPlaybackStarted,
  playbackRates,
  previewVoiceRecording,
  requester = '',
  type = 'audio',
  uri = '',
}: UseAudioPlayerOptions): AudioPlayer | undefined {
  const { audioPlayerPool } = useAudioPlayerContext();
  const onError = useErrorNotice(uri);
  const playerId = `${requester ?? 'requester-unknown'}:${uri}:${id}`;
  return useMemo(
    () =>
      audioPlayerPool?.getOrAddPlayer({
        duration,
        id: playerId,
        mimeType,
        onError,
        onPlaybackStarted,
        playbackRates,
        previewVoiceRecording,
        type,
        uri,
      }),
    [
      audioPlayerPool,
      duration,
      mimeType,
      onError,
      onPlaybackStarted,
      playbackRates,
      playerId,
      previewVoiceRecording,
      type,
      uri,
    ],
  );
}

const AT_REST: AudioPlayerState = {
  currentPlaybackRate: 1,
  duration: 0,
  isPlaying: false,
  position: 0,
  progress: 0,
};

const selectAll = (state: AudioPlayerState) => state;

const remove = (player: AudioPlayer) => player.onRemove();

/** What a view shows of a player, and the handlers of its bar. A `temporary` player goes away with the view. */
export function usePlayback(player: AudioPlayer | undefined, { temporary }: { temporary: boolean }) {
  useAtTheEnd(temporary ? player : undefined, remove);
  const state = useStateStore(player?.state, selectAll) ?? AT_REST;
  const onEndDrag = useStableCallback(
    (progress: number) => void player?.seek((progress * player.duration) / 1000),
  );
  return {
    ...state,
    // Until a sound's length is known, a place on its bar is no moment to go to.
    onEndDrag: state.duration > 0 ? onEndDrag : undefined,
    onStartDrag: useStableCallback(() => player?.pause()),
  };
}
