import { PRESSES, playWhenAllowed } from '../playWhenAllowed';
import type { ToneName, Tones } from '../types';
import busy from './busy.wav';
import ring from './ring.wav';
import ringback from './ringback.wav';

const make = (src: string) => Object.assign(new Audio(), { loop: true, preload: 'none', src });

const elements = { busy: make(busy), ring: make(ring), ringback: make(ringback) };
const playing = new Map<ToneName, AbortController>();

/** Safari lets an element sound by itself only once it was loaded within a press. The first press does that for all. */
function unlock() {
  for (const press of PRESSES) window.removeEventListener(press, unlock, true);
  for (const element of Object.values(elements)) if (element.paused) element.load();
}
for (const press of PRESSES) window.addEventListener(press, unlock, true);

function stop(name: ToneName) {
  playing.get(name)?.abort();
  playing.delete(name);
}

export const tones: Tones = {
  async play(name) {
    stop(name);
    const run = new AbortController();
    playing.set(name, run);
    const element = elements[name];
    element.currentTime = 0;
    run.signal.addEventListener('abort', () => element.pause());
    await playWhenAllowed(element, run.signal);
  },
  stop,
};
