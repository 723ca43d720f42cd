import { useEffect } from 'react';
import { type CallParticipant, DebounceType, type VideoTrackKind } from '../../../clients/call';
import { useCall } from '../../providers/bindings/contexts';
import { useIsInPiPMode } from '../../providers/pip/pipState';
import { useSettledParticipants } from '../shared/useSettledParticipants';

const TRACK_TYPES: VideoTrackKind[] = ['videoTrack', 'screenShareTrack'];

/**
 * In picture-in-picture, all pictures but the one tile's are no longer received. Tiles that have gone leave their wishes
 * as they were, and state them again when they are back.
 */
export function useOnlyTile(shown: CallParticipant | undefined, shownTrack: VideoTrackKind = 'videoTrack') {
  const call = useCall();
  const isInPiPMode = useIsInPiPMode();
  const remote = useSettledParticipants('remoteParticipants');
  const shownId = shown?.sessionId;
  useEffect(() => {
    if (!call || !isInPiPMode) return;
    for (const trackType of TRACK_TYPES) {
      const unseen = remote.filter(({ sessionId }) => sessionId !== shownId || trackType !== shownTrack);
      const none = unseen.map(({ sessionId }) => [sessionId, { dimension: undefined }]);
      call.state.updateParticipantTracks(trackType, Object.fromEntries(none));
    }
    call.trackSubscriptionManager.apply(DebounceType.MEDIUM);
  }, [call, isInPiPMode, remote, shownId, shownTrack]);
}
