/*
 * Picks one participant and translates that person's state into props for the native iOS window.
 * Reports from the window go to usePipWindow, whose open flag and size come back to decide whether
 * a video subscription is mounted and how large a picture it asks for. The native view's handle is
 * shared: the ref fills it, the hook uses it to close the view, and a renderless child uses it to
 * pass on the video's dimensions.
 */
import { type RefObject, useContext, useEffect, useRef } from 'react';
import type { VideoTrackKind } from '../../../clients/call';
import {
  type Call,
  CallingState,
  type CallParticipant,
  hasAudio,
  hasPausedTrack,
  hasScreenShare,
  SfuModels,
} from '../../../clients/call';
import { addressOfStream } from '../../../platform';
import { useCallStateHooks } from '../../providers/bindings/callStateHooks';
import { useCall } from '../../providers/bindings/contexts';
import { TrackSubscriber } from '../participant/TrackSubscriber';
import { publishes, streamOf, useTrackDimensions } from '../participant/tracks';
import { perCall } from '../shared/perCall';
import { useSettledParticipants } from '../shared/useSettledParticipants';
import {
  type NativePip,
  NativePipContext,
  type NativePipHandle,
  shouldDisableIOSLocalVideoOnBackgroundRef,
} from './nativePip';
import { usePipWindow } from './usePipWindow';

/**
 * A failed reconnect counts too, so the window is still told that the call is reconnecting after
 * it.
 */
const RECONNECTING = [
  CallingState.MIGRATING,
  CallingState.RECONNECTING,
  CallingState.RECONNECTING_FAILED,
  CallingState.OFFLINE,
];

export interface RTCViewPipIOSProps {
  /** Lets the window show the own picture while nobody else is in the call. */
  includeLocalParticipantVideo?: boolean;
  /**
   * Overrides the default, which mirrors the own front camera only. A screen share is not mirrored
   * even when this is true.
   */
  mirror?: boolean;
  onPiPChange?: (isActive: boolean) => void;
}

/** Feeds the picture-in-picture window of iOS with one participant's video. Elsewhere it does nothing. */
export const RTCViewPipIOS = perCall(function RTCViewPipIOS(props: RTCViewPipIOSProps) {
  const call = useCall();
  const native = useContext(NativePipContext);
  return native && <CallWindow {...props} call={call} native={native} />;
});

function CallWindow({
  call,
  includeLocalParticipantVideo = false,
  mirror,
  native,
  onPiPChange,
}: RTCViewPipIOSProps & { call: Call | undefined; native: NativePip }) {
  const { useCallCallingState, useCameraState } = useCallStateHooks();
  const callingState = useCallCallingState();
  const { direction } = useCameraState();
  const participants = useSettledParticipants('participants');
  const handle = useRef<NativePipHandle>(null);

  useEffect(() => {
    shouldDisableIOSLocalVideoOnBackgroundRef.current = !includeLocalParticipantVideo;
  }, [includeLocalParticipantVideo]);
  const { isOpen, reportOpen, reportSize, size$ } = usePipWindow(call, native, handle, onPiPChange);

  const remote = participants.find(({ isLocalParticipant }) => !isLocalParticipant);
  // A remote participant wins. With none, every entry is local, so the first one is the own
  // picture; an empty list gives undefined, and the props below then take their neutral values.
  const shown = remote ?? (includeLocalParticipantVideo ? participants[0] : undefined);
  const isSharing = shown !== undefined && hasScreenShare(shown);
  const trackType = isSharing ? 'screenShareTrack' : 'videoTrack';
  // A participant who does not publish the track gives no address, which leaves the window the
  // name and image.
  const stream = shown && publishes(shown, trackType) ? streamOf(shown, trackType) : undefined;
  const streamURL = stream && addressOfStream(stream);

  // The subscriber is mounted only for a remote picture in an open window. As remote is set there,
  // shown is the same person and trackType fits. The key remounts the dimensions child for each
  // new address: a second stream of 640 by 360 after a first of that size would leave the effect's
  // dependencies equal and go unreported.
  return (
    <>
      <native.RTCViewPipNative
        connectionQuality={shown?.connectionQuality ?? SfuModels.ConnectionQuality.UNSPECIFIED}
        hasAudio={!shown || hasAudio(shown)}
        isPinned={shown?.pin !== undefined}
        isReconnecting={RECONNECTING.includes(callingState)}
        isScreenSharing={isSharing}
        isSpeaking={shown?.isSpeaking ?? false}
        isTrackPaused={shown !== undefined && hasPausedTrack(shown, trackType)}
        mirror={!isSharing && (mirror ?? (shown?.isLocalParticipant === true && direction === 'front'))}
        onPiPChange={reportOpen}
        onWindowSizeChange={reportSize}
        participantImageURL={shown?.image || undefined}
        participantName={shown?.name || undefined}
        ref={handle}
        streamURL={streamURL}
      />
      {isOpen && call && remote && (
        <TrackSubscriber
          call={call}
          dimensions$={size$}
          isPipWriter
          isVisible
          participantSessionId={remote.sessionId}
          trackType={trackType}
        />
      )}
      <DimensionsUpdatedRenderless
        handle={handle}
        key={streamURL}
        native={native}
        participant={shown}
        trackType={trackType}
      />
    </>
  );
}

interface DimensionsUpdatedProps {
  handle: RefObject<NativePipHandle | null>;
  native: NativePip;
  participant: CallParticipant | undefined;
  trackType: VideoTrackKind;
}

function DimensionsUpdatedRenderless({ handle, native, participant, trackType }: DimensionsUpdatedProps) {
  const { width, height } = useTrackDimensions(participant, trackType);
  useEffect(() => {
    // Skips unknown sizes, and a native view that has not attached its handle.
    if (handle.current && width > 0 && height > 0)
      native.onNativeDimensionsUpdated(handle.current, width, height);
  }, [handle, height, native, width]);
  return null;
}
