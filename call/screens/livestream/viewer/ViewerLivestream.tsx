/*
 * Puts together the viewer's screen and picks its content from the state of the call. An ended
 * call shows the view with the recordings, whatever else is true of it; a live and joined one
 * shows the stream with its bars; in the remaining states the lobby is shown. Joining is left to a
 * hook that runs beside this choice, so the views only follow the state that it brings about.
 */
import { View } from 'react-native';
import { CallingState } from '../../../../clients/call';
import { useCallStateHooks } from '../../../providers/bindings/callStateHooks';
import { createStyles } from '../../../providers/theme/createStyles';
import { clearOfInsets, common } from '../../shared/layout';
import { perCall } from '../../shared/perCall';
import type { Piece } from '../../shared/piece';
import { useInCallAudio } from '../../shared/useInCallAudio';
import { FloatingCamera, type FloatingPiece, useBarHeight } from '../FloatingCamera';
import { LivestreamLayout as DefaultLayout, type LivestreamLayoutProps } from '../LivestreamLayout';
import type { BadgePieces, LivestreamTopViewProps } from '../topViews';
import { CallEndedView } from './CallEndedView';
import { type JoinBehavior, useAutomaticJoin } from './useAutomaticJoin';
import {
  ViewerLivestreamControls as DefaultControls,
  type ViewerLivestreamControlsProps,
} from './ViewerLivestreamControls';
import { ViewerLobby } from './ViewerLobby';

export interface ViewerLivestreamProps
  extends BadgePieces,
    FloatingPiece,
    Pick<ViewerLivestreamControlsProps, 'onLeaveStreamHandler' | 'ViewerLeaveStreamButton'> {
  joinBehavior?: JoinBehavior;
  LivestreamLayout?: Piece<LivestreamLayoutProps, never>;
  ViewerLivestreamControls?: Piece<
    ViewerLivestreamControlsProps,
    'onLayout' | 'onLeaveStreamHandler' | 'ViewerLeaveStreamButton'
  >;
  /** There is none unless it is given, and without it no camera floats over a shared screen. */
  ViewerLivestreamTopView?: Piece<LivestreamTopViewProps>;
}

/** The whole screen of somebody who watches a livestream. It joins the call by itself, but never leaves it. */
export const ViewerLivestream = perCall(function ViewerLivestream({
  joinBehavior = 'asap',
  ...pieces
}: ViewerLivestreamProps) {
  const styles = useStyles();
  const { useCallCallingState, useCallEndedAt, useIsCallLive } = useCallStateHooks();
  const isJoined = useCallCallingState() === CallingState.JOINED;
  const hasEnded = useCallEndedAt() !== undefined;
  const isLive = useIsCallLive();
  // These hooks stand above the choice of the view, so they keep running while the screen changes
  // between lobby, stream and end.
  useInCallAudio('video');
  useAutomaticJoin(joinBehavior);

  // Both conditions count. A joined viewer returns to the lobby when the call stops being live,
  // and one who has left a live call finds the button for joining again there.
  const running = isLive && isJoined ? <Watching {...pieces} /> : <ViewerLobby isLive={isLive} />;
  return <View style={styles.container}>{hasEnded ? <CallEndedView /> : running}</View>;
});

function Watching({
  FloatingParticipantView,
  LivestreamLayout = DefaultLayout,
  onLeaveStreamHandler,
  ViewerLeaveStreamButton,
  ViewerLivestreamControls = DefaultControls,
  ViewerLivestreamTopView,
  ...badges
}: Omit<ViewerLivestreamProps, 'joinBehavior'>) {
  // Each bar reports its height through its `onLayout`, and the floating camera gets both. Without
  // a top bar nothing calls `onTopLayout`, so `top` keeps its first value.
  const [top, onTopLayout] = useBarHeight();
  const [bottom, onBottomLayout] = useBarHeight();
  // The badges go to the top bar only. The default controls at the bottom draw badges of their
  // own, which these properties do not replace.
  return (
    <View style={common.fill}>
      {ViewerLivestreamTopView && <ViewerLivestreamTopView {...badges} onLayout={onTopLayout} />}
      <FloatingCamera bottom={bottom} FloatingParticipantView={FloatingParticipantView} top={top} />
      {LivestreamLayout && <LivestreamLayout />}
      {ViewerLivestreamControls && (
        <ViewerLivestreamControls
          onLayout={onBottomLayout}
          onLeaveStreamHandler={onLeaveStreamHandler}
          ViewerLeaveStreamButton={ViewerLeaveStreamButton}
        />
      )}
    </View>
  );
}

const useStyles = createStyles((theme) => ({
  container: {
    ...clearOfInsets(theme),
    backgroundColor: theme.colors.sheetPrimary,
    flex: 1,
    ...theme.viewerLivestream.container,
  },
}));
