import type { AudioPlayer } from 'expo-audio';
import InCallManager from 'react-native-incall-manager';
import { hasModule, moduleOf } from '../../optionalModules';
import type { ToneName, Tones } from '../types';
import busy from './busy.wav';
import ringback from './ringback.wav';

const SOURCES = { busy, ringback };
const RING_SECONDS = 60;
/** Pause and pulse in turn. The library runs a pattern once, so it is as long as a ring. */
const VIBRATION = [0, ...Array.from({ length: RING_SECONDS }, () => 1000)];

const players = new Map<ToneName, AudioPlayer>();

/** An incoming call has the owner's own ringtone, which also obeys their silent switch and ring volume. */
export const tones: Tones = {
  async play(name) {
    if (name === 'ring') return InCallManager.startRingtone('_DEFAULT_', VIBRATION, 'default', RING_SECONDS);
    if (players.has(name) || !hasModule('audio')) return;
    const player = moduleOf('audio').createAudioPlayer(SOURCES[name]);
    players.set(name, player);
    player.loop = true;
    player.play();
  },

  stop(name) {
    if (name === 'ring') return InCallManager.stopRingtone();
    const player = players.get(name);
    players.delete(name);
    // `remove` alone would leave it sounding.
    player?.pause();
    player?.remove();
    player?.release();
  },
};
