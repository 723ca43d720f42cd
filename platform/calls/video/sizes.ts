import type { VideoSize } from './types';

const UNKNOWN: VideoSize = { width: 0, height: 0 };

const sizes = new WeakMap<MediaStreamTrack, VideoSize>();
const listeners = new Set<() => void>();

/** The size last reported for the stream's picture, else the one in its settings. The record changes only with it. */
export function sizeOf(stream: MediaStream | undefined): VideoSize {
  const track = stream?.getVideoTracks()[0];
  if (!track) return UNKNOWN;
  if (!sizes.has(track)) {
    const { width, height } = track.getSettings();
    sizes.set(track, width && height ? { width, height } : UNKNOWN);
  }
  return sizes.get(track) ?? UNKNOWN;
}

export function reportSize(stream: MediaStream, { width, height }: VideoSize) {
  const track = stream.getVideoTracks()[0];
  const before = sizeOf(stream);
  if (!track || width === 0 || (width === before.width && height === before.height)) return;
  sizes.set(track, { width, height });
  for (const listener of listeners) listener();
}

export function onAnySize(listener: () => void): () => void {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}
