import type { VideoTrackKind } from '../../../clients/call';
import { type CallParticipant, hasScreenShare, hasVideo } from '../../../clients/call';
import { useVideoSize } from '../../../platform';

export const streamOf = (participant: CallParticipant | undefined, trackType: VideoTrackKind) =>
  trackType === 'screenShareTrack' ? participant?.screenShareStream : participant?.videoStream;

export const publishes = (participant: CallParticipant, trackType: VideoTrackKind) =>
  trackType === 'screenShareTrack' ? hasScreenShare(participant) : hasVideo(participant);

/** The size in pixels of the picture that is being received, 0 by 0 while it is not known. */
export function useTrackDimensions(participant: CallParticipant | undefined, trackType: VideoTrackKind) {
  return useVideoSize(streamOf(participant, trackType));
}
