import { type ComponentProps, memo, useEffect, useState } from 'react';
import { type LayoutChangeEvent, View } from 'react-native';
import { BehaviorSubject } from 'rxjs';
import type { VideoTrackKind } from '../../../clients/call';
import { type CallParticipant, hasPausedTrack, VisibilityState } from '../../../clients/call';
import { VideoView } from '../../../platform';
import { useCallStateHooks } from '../../providers/bindings/callStateHooks';
import { useCall } from '../../providers/bindings/contexts';
import { useIsAwaited } from '../../providers/bindings/participantHooks';
import { useScreenshotIosContext } from '../../providers/ScreenshotIosContext';
import { createStyles } from '../../providers/theme/createStyles';
import { COVER, type Size } from '../shared/layout';
import type { Piece } from '../shared/piece';
import {
  ParticipantVideoFallback as DefaultFallback,
  type ParticipantVideoFallbackProps,
} from './ParticipantVideoFallback';
import { TrackSubscriber } from './TrackSubscriber';
import { publishes, streamOf, useTrackDimensions } from './tracks';

export interface VideoRendererProps {
  /** Whether the tile is on screen. Video that is not is neither drawn nor received. */
  isVisible?: boolean;
  /** Unless it is given, only the own front camera is mirrored. A shared screen never is. */
  mirror?: boolean;
  /** Unless it is given, a wide picture is shown whole and any other fills the tile. */
  objectFit?: 'contain' | 'cover';
  participant: CallParticipant;
  ParticipantVideoFallback?: Piece<ParticipantVideoFallbackProps>;
  trackType?: VideoTrackKind;
  /** A video that lies over another needs the higher number. */
  videoZOrder?: number;
}

/** Fills its parent with a participant's camera or shared screen, or with the fallback. */
export const VideoRenderer = memo(function VideoRenderer({
  isVisible = true,
  mirror,
  objectFit,
  participant,
  ParticipantVideoFallback = DefaultFallback,
  trackType = 'videoTrack',
  videoZOrder = 0,
}: VideoRendererProps) {
  const styles = useStyles();
  const call = useCall();
  const { useIncomingVideoSettings } = useCallStateHooks();
  const { isParticipantVideoEnabled } = useIncomingVideoSettings();
  const { width, height } = useTrackDimensions(participant, trackType);
  const [dimensions$] = useState(() => new BehaviorSubject<Size | undefined>(undefined));
  useVisibilityUpkeep(participant, trackType, isVisible);
  // Only iOS registers its views there, but a tile outside the root provider is a mistake everywhere.
  useScreenshotIosContext();

  const { isLocalParticipant, sessionId } = participant;
  const stream = streamOf(participant, trackType);
  const isAwaited = useIsAwaited(participant, stream);
  const fitBySize = width > height ? 'contain' : 'cover';
  const fit = objectFit ?? (width > 0 && height > 0 ? fitBySize : undefined);
  const hasPicture =
    stream !== undefined &&
    stream.getVideoTracks().length > 0 &&
    !isAwaited &&
    isVisible &&
    publishes(participant, trackType) &&
    !hasPausedTrack(participant, trackType) &&
    isParticipantVideoEnabled(sessionId);
  const isDrawn = hasPicture && fit !== undefined;
  const Video = isLocalParticipant ? OwnVideoView : VideoView;

  // A video is an empty view until its first frame, so the fallback stays behind it for as long.
  const [seenStream, setSeenStream] = useState<MediaStream>();
  if (!isDrawn && seenStream) setSeenStream(undefined);
  const isSeen = isDrawn && seenStream === stream;

  const onLayout = ({ nativeEvent: { layout } }: LayoutChangeEvent) =>
    dimensions$.next({ width: Math.trunc(layout.width), height: Math.trunc(layout.height) });

  return (
    <View onLayout={onLayout} style={styles.container}>
      {call && !isLocalParticipant && (
        <TrackSubscriber
          call={call}
          dimensions$={dimensions$}
          isVisible={isVisible}
          participantSessionId={sessionId}
          trackType={trackType}
        />
      )}
      {!isSeen && ParticipantVideoFallback && <ParticipantVideoFallback participant={participant} />}
      {isDrawn && (
        <Video
          mirror={trackType === 'screenShareTrack' ? false : mirror}
          objectFit={fit}
          onPicture={() => setSeenStream(stream)}
          stream={stream}
          style={styles.video}
          zOrder={videoZOrder}
        />
      )}
    </View>
  );
});
VideoRenderer.displayName = 'VideoRenderer';

// Apart from the renderer, so that switching the own camera redraws nobody else's tile.
function OwnVideoView({ mirror, ...video }: ComponentProps<typeof VideoView>) {
  const { useCameraState } = useCallStateHooks();
  const { direction } = useCameraState();
  return <VideoView {...video} mirror={mirror ?? direction === 'front'} />;
}

const NOT_KNOWN = { videoTrack: VisibilityState.UNKNOWN, screenShareTrack: VisibilityState.UNKNOWN };

function useVisibilityUpkeep(participant: CallParticipant, trackType: VideoTrackKind, isVisible: boolean) {
  const call = useCall();
  const { isLocalParticipant, sessionId, viewportVisibilityState: shown } = participant;
  useEffect(() => {
    const wanted = isVisible ? VisibilityState.VISIBLE : VisibilityState.INVISIBLE;
    if (!call || isLocalParticipant || shown?.[trackType] === wanted) return;
    // A tile's record lags behind the call's, where a second tile may just have written the other track's value.
    const latest = call.state.participants.find((other) => other.sessionId === sessionId);
    call.state.updateParticipant(sessionId, {
      viewportVisibilityState: { ...NOT_KNOWN, ...latest?.viewportVisibilityState, [trackType]: wanted },
    });
  }, [call, isLocalParticipant, isVisible, sessionId, shown, trackType]);
}

const useStyles = createStyles(({ videoRenderer }) => ({
  container: { ...COVER, ...videoRenderer.container },
  video: { ...COVER, ...videoRenderer.videoStream },
}));
