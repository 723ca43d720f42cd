import { useCallback } from 'react';
import type { AudioPlayer } from '../../root/audio/AudioPlayer';
import type { SoundPlayerProps, SoundReturnType } from '../../root/native/mediaTypes';
import { NativeHandlers } from '../../root/native/NativeHandlers';
import { useAtTheEnd } from '../../root/useAtTheEnd';

const stop = (player: AudioPlayer) => void player.stop();

/** An app's `Sound` handler may play through a view of its own, which then reports to the player. */
export function SoundView({
  isVoice,
  player,
  ...view
}: SoundPlayerProps & { isVoice: boolean; player: AudioPlayer }) {
  const Player = NativeHandlers.Sound?.Player;
  const bind = useCallback((playerRef: SoundReturnType | null) => player.initPlayer({ playerRef }), [player]);
  // The sound goes with its view. Left playing, it would begin anew by itself when the row is scrolled back to.
  useAtTheEnd(Player ? player : undefined, stop);
  if (!Player) return null;

  const follow = ({ currentTime }: { currentTime: number }) => {
    player.position = currentTime * 1000;
  };
  return (
    <Player
      {...view}
      onEnd={() => player.stop()}
      onLoad={({ duration }) => {
        if (!isVoice) player.duration = duration * 1000;
      }}
      onProgress={follow}
      onSeek={follow}
      soundRef={bind}
      testID="sound-player"
    />
  );
}
