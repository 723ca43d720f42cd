import { playWhenAllowed } from '../playWhenAllowed';
import type { ToneName, Tones } from '../types';
import busy from './busy.wav';
import ring from './ring.wav';
import ringback from './ringback.wav';

const SOURCES = { busy, ring, ringback };

const playing = new Map<ToneName, AbortController>();

function stop(name: ToneName) {
  playing.get(name)?.abort();
  playing.delete(name);
}

export const tones: Tones = {
  async play(name) {
    stop(name);
    const run = new AbortController();
    playing.set(name, run);
    const element = new Audio(SOURCES[name]);
    element.loop = true;
    run.signal.addEventListener('abort', () => element.pause());
    await playWhenAllowed(element, run.signal);
  },
  stop,
};
