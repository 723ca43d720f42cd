/*
 * Draws the one track that a livestream shows and, while it is mounted, has the call sort its
 * participants by the preset of the paginated layout. That order decides whose camera is seen, as
 * the picture takes the first of the list; a shared screen is looked up by its track instead.
 * Whoever is no longer shown has their viewport visibility cleared, which lets the order move them
 * forward again.
 */
import { useEffect } from 'react';
import { View } from 'react-native';
import {
  type Call,
  CallTypes,
  defaultSortPreset,
  hasScreenShare,
  paginatedLayoutSortPreset,
} from '../../../clients/call';
import { useCallStateHooks } from '../../providers/bindings/callStateHooks';
import { useCall } from '../../providers/bindings/contexts';
import { createStyles } from '../../providers/theme/createStyles';
import { VideoRenderer as DefaultRenderer, type VideoRendererProps } from '../participant/VideoRenderer';
import { common } from '../shared/layout';
import type { Piece } from '../shared/piece';

export interface LivestreamLayoutProps {
  landscape?: boolean;
  /** Shown in place of the own shared screen. There is none unless it is given. */
  ScreenShareOverlay?: Piece;
  VideoRenderer?: Piece<VideoRendererProps>;
}

/** A livestream's one picture: the shared screen if there is one, else the first participant's camera. */
export function LivestreamLayout({ landscape, ...pieces }: LivestreamLayoutProps) {
  const styles = useStyles();
  usePaginatedLayoutSortPreset(useCall());
  return (
    <View style={[landscape && common.row, styles.container]}>
      <Picture {...pieces} />
    </View>
  );
}

function Picture({ ScreenShareOverlay, VideoRenderer = DefaultRenderer }: LivestreamLayoutProps) {
  const { useHasOngoingScreenShare, useParticipants } = useCallStateHooks();
  const participants = useParticipants();
  const isShared = useHasOngoingScreenShare();
  // If a share is going on but nobody in the list has the track, `find` gives undefined and the
  // picture stays empty, rather than falling back to a camera.
  const shown = isShared ? participants.find(hasScreenShare) : participants[0];
  // Has to stand before the early returns, as hooks must run in the same order at each draw.
  useOnScreenOnlyWhileShown(shown?.sessionId);
  if (!VideoRenderer || !shown) return null;
  if (isShared && shown.isLocalParticipant && ScreenShareOverlay) return <ScreenShareOverlay />;
  return <VideoRenderer participant={shown} trackType={isShared ? 'screenShareTrack' : 'videoTrack'} />;
}

/** The order moves nobody who counts as on screen, so without this a former speaker would never be shown again. */
function useOnScreenOnlyWhileShown(sessionId: string | undefined) {
  const call = useCall();
  useEffect(() => {
    if (!call || !sessionId) return;
    // Runs when another participant is shown or the layout goes, and looks the former one up
    // afresh, since they may have left by then.
    return () => {
      const former = call.state.participants.find((other) => other.sessionId === sessionId);
      if (former?.viewportVisibilityState)
        call.state.updateParticipant(sessionId, { viewportVisibilityState: undefined });
    };
  }, [call, sessionId]);
}

function usePaginatedLayoutSortPreset(call: Call | undefined) {
  useEffect(() => {
    if (!call) return;
    call.setSortParticipantsBy(paginatedLayoutSortPreset);
    // A type that is unknown or brings no order of its own gets the default one.
    return () =>
      call.setSortParticipantsBy(CallTypes.get(call.type)?.options.sortParticipantsBy ?? defaultSortPreset);
  }, [call]);
}

const useStyles = createStyles(({ colors, livestreamLayout }) => ({
  container: { backgroundColor: colors.sheetPrimary, flex: 1, ...livestreamLayout.container },
}));
