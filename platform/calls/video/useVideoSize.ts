import { useCallback, useEffect, useSyncExternalStore } from 'react';
import { probeSize } from './SizeProbes';
import { followSize, sizeOf } from './sizes';
import type { VideoSize } from './types';

/** The size of a stream's picture in pixels, 0 by 0 until it is known. Needs `SizeProbes` somewhere on the screen. */
export function useVideoSize(stream: MediaStream | undefined): VideoSize {
  const track = stream?.getVideoTracks()[0];
  const subscribe = useCallback((listener: () => void) => followSize(track, listener), [track]);
  const size = useSyncExternalStore(subscribe, () => sizeOf(track));
  // Only something that draws a stream learns its size, and a tile may draw nothing before it knows.
  const isUnknown = size.width === 0;
  useEffect(() => (stream && isUnknown ? probeSize(stream) : undefined), [stream, isUnknown]);
  return size;
}
