import { useEffect } from 'react';
import { combineLatest, distinctUntilChanged, filter, map, type Observable } from 'rxjs';
import type { VideoTrackKind } from '../../../clients/call';
import { type Call, CallingState, DebounceType } from '../../../clients/call';
import type { Size } from '../shared/layout';
import { publishes } from './tracks';

interface TrackSubscriberProps {
  call: Call;
  /** The size at which the track is drawn; unset before the first layout. */
  dimensions$: Observable<Size | undefined>;
  /** Set by the iOS picture-in-picture view. */
  isPipWriter?: boolean;
  isVisible: boolean;
  participantSessionId: string;
  trackType: VideoTrackKind;
}

/** Tells the call at which size a remote track is wanted, or that it is not. Draws nothing. */
export function TrackSubscriber({
  call,
  dimensions$,
  isPipWriter,
  isVisible,
  participantSessionId: sessionId,
  trackType,
}: TrackSubscriberProps) {
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new writer states its wish again
  useEffect(() => {
    const isPublished$ = call.state.participants$.pipe(
      map((participants) => participants.find((participant) => participant.sessionId === sessionId)),
      filter((participant) => participant !== undefined),
      map((participant) => publishes(participant, trackType)),
      distinctUntilChanged(),
    );

    function request(dimension: Size | undefined, debounce: DebounceType) {
      call.state.updateParticipantTracks(trackType, { [sessionId]: { dimension } });
      call.trackSubscriptionManager.apply(debounce);
    }

    const subscription = combineLatest([dimensions$, isPublished$, call.state.callingState$]).subscribe(
      ([size, isPublished, callingState]) => {
        if (callingState !== CallingState.JOINED) return;
        // Giving a track up can wait: the tile may be back in a moment.
        if (!isVisible || !isPublished) request(undefined, DebounceType.MEDIUM);
        else if (size) request(size.width && size.height ? size : undefined, DebounceType.IMMEDIATE);
      },
    );
    return () => subscription.unsubscribe();
  }, [call, dimensions$, isPipWriter, isVisible, sessionId, trackType]);

  return null;
}
