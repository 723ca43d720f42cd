import { DeviceEventEmitter } from 'react-native';
import type { VideoSize } from './types';

const SIZE_EVENT = 'videoTrackDimensionChanged';
const UNKNOWN: VideoSize = { width: 0, height: 0 };

const sizes = new WeakMap<MediaStreamTrack, VideoSize>();

/** The size last reported for the track's picture, else the one in its settings. The record changes only with it. */
export function sizeOf(track: MediaStreamTrack | undefined): VideoSize {
  if (!track) return UNKNOWN;
  if (!sizes.has(track)) {
    const { width, height } = track.getSettings();
    sizes.set(track, width && height ? { width, height } : UNKNOWN);
  }
  return sizes.get(track) ?? UNKNOWN;
}

function keep(track: MediaStreamTrack, { width, height }: VideoSize) {
  const before = sizeOf(track);
  if (width !== before.width || height !== before.height) sizes.set(track, { width, height });
}

/** The media library tells a size only to the view that draws the stream, which passes it on with this. */
export function reportSize(stream: MediaStream, { width, height }: VideoSize) {
  const [track] = stream.getVideoTracks();
  if (!track || width === 0) return;
  // Also for a tile that comes after the preview: a phone's settings do not tell how its camera is turned.
  keep(track, { width, height });
  DeviceEventEmitter.emit(SIZE_EVENT, { trackId: track.id, width, height });
}

/** Returns the undo. */
export function followSize(track: MediaStreamTrack | undefined, listener: () => void): () => void {
  const subscription = DeviceEventEmitter.addListener(
    SIZE_EVENT,
    (event: VideoSize & { trackId: string }) => {
      if (!track || event.trackId !== track.id) return;
      keep(track, event);
      listener();
    },
  );
  return () => subscription.remove();
}
