import type { PitchCorrectionQuality } from 'expo-audio';
import { moduleOf } from '../optionalModules';
import { keepScreenOn } from '../screen';
import type { Player, Speaker } from './types';

function createPlayer(uri: string, updateInterval?: number): Player {
  const player = moduleOf('audio').createAudioPlayer({ uri }, { updateInterval });
  // A phone that goes dark by itself silences the app in the middle of a long message.
  let letScreenSleep: (() => void) | undefined;
  const pause = () => {
    letScreenSleep?.();
    letScreenSleep = undefined;
    player.pause();
  };
  return {
    onReport(listener) {
      const subscription = player.addListener('playbackStatusUpdate', listener);
      return () => subscription.remove();
    },
    pause,
    async play() {
      letScreenSleep ??= keepScreenOn();
      player.play();
    },
    release() {
      // `remove` only takes it off the module's list, and would leave it sounding.
      pause();
      player.remove();
      player.release();
    },
    seekTo: (seconds) => player.seekTo(seconds),
    setRate(rate, quality) {
      player.shouldCorrectPitch = Boolean(quality);
      player.setPlaybackRate(rate, quality as PitchCorrectionQuality | undefined);
    },
  };
}

export const speaker: Speaker = {
  createPlayer,
  setMode: async (mode) => moduleOf('audio').setAudioModeAsync(mode),
};
