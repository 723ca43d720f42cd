import { onTestFinished, vi } from 'vitest';
import { registerOptionalLibraries } from '../providers/optionalLibraries';

/** A made-up filters library for the calling test, and camera tracks that take its filters as a phone's do. */
export function installFakeFilters() {
  const done = () => vi.fn(async (_source?: unknown) => {});
  const library = {
    registerBackgroundBlurVideoFilters: done(),
    registerBlurVideoFilters: done(),
    registerVirtualBackgroundFilter: done(),
    unregisterAllFilters: done(),
  };
  const effects = new WeakMap<MediaStreamTrack, string | null>();
  Object.assign(MediaStreamTrack.prototype, {
    _setVideoEffect(this: MediaStreamTrack, name: string | null) {
      effects.set(this, name);
    },
  });
  onTestFinished(() => void Reflect.deleteProperty(MediaStreamTrack.prototype, '_setVideoEffect'));
  onTestFinished(registerOptionalLibraries({ videoFilters: library }));
  const effectOn = (stream?: MediaStream) => effects.get(stream!.getVideoTracks()[0]!) ?? null;
  return { effectOn, library };
}
