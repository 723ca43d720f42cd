/*
 * Derives the floating tile's size from the container's shorter side and the ratio of the video.
 */
import type { CallParticipant, VideoTrackKind } from '../../../clients/call';
import { useTrackDimensions } from '../participant/tracks';
import type { Size } from '../shared/layout';

const SHARE_OF_CONTAINER = 0.23;
const RATIO_WHILE_UNKNOWN = 0.75;

/** The floating tile has the shape of its video. Nothing until the container has a size. */
export function useFloatingVideoDimensions(
  container: Size | undefined,
  participant: CallParticipant | undefined,
  trackType: VideoTrackKind,
): Size | undefined {
  const track = useTrackDimensions(participant, trackType);
  if (!container?.width || !container.height) return undefined;
  // Both sides have to be known, which also avoids a division by zero.
  const ratio = track.width > 0 && track.height > 0 ? track.width / track.height : RATIO_WHILE_UNKNOWN;
  const shortSide = SHARE_OF_CONTAINER * Math.min(container.width, container.height);
  // The share is always the tile's shorter side. With 89.7, a ratio of 0.75 gives 89.7 by 119.6,
  // and 16:9 gives 159.47 by 89.7.
  return ratio < 1
    ? { width: shortSide, height: shortSide / ratio }
    : { width: shortSide * ratio, height: shortSide };
}
