/*
 * Puts the host's screen together: the picture, a bar over it at the top and the bottom, and a
 * camera that floats between them. The bars report their heights through `onLayout`, and these
 * become the limits of the floating camera, which is not drawn until both are known. A piece given
 * as null is left out, and props not picked out here go on to the bottom bar.
 */
import { View } from 'react-native';
import { aimedPresses } from '../../../../platform';
import { createStyles } from '../../../providers/theme/createStyles';
import { Z_INDEX } from '../../../providers/theme/stacking';
import { ScreenShareOverlay as DefaultOverlay } from '../../participant/ScreenShareOverlay';
import { clearOfInsets, common } from '../../shared/layout';
import type { Piece } from '../../shared/piece';
import { useInCallAudio } from '../../shared/useInCallAudio';
import { FloatingCamera, type FloatingPiece, useBarHeight } from '../FloatingCamera';
import { LivestreamLayout as DefaultLayout, type LivestreamLayoutProps } from '../LivestreamLayout';
import {
  type BadgePieces,
  HostLivestreamTopView as DefaultTopView,
  type LivestreamTopViewProps,
} from '../topViews';
import {
  HostLivestreamControls as DefaultControls,
  type HostLivestreamControlsProps,
} from './HostLivestreamControls';

/**
 * `onLayout` is taken out because the screen needs it for itself, to measure the bottom bar.
 */
export interface HostLivestreamProps
  extends BadgePieces,
    FloatingPiece,
    Omit<HostLivestreamControlsProps, 'onLayout'> {
  HostLivestreamControls?: Piece<HostLivestreamControlsProps>;
  HostLivestreamTopView?: Piece<LivestreamTopViewProps>;
  LivestreamLayout?: Piece<LivestreamLayoutProps, 'ScreenShareOverlay'>;
  ScreenShareOverlay?: Piece;
}

/**
 * The whole screen of somebody who sends a livestream. It does not join the call: until the app does, "Live" only opens
 * the doors, and viewers find nothing to see or hear.
 */
export function HostLivestream({
  DurationBadge,
  FloatingParticipantView,
  FollowerCount,
  HostLivestreamControls = DefaultControls,
  HostLivestreamTopView = DefaultTopView,
  LiveIndicator,
  LivestreamLayout = DefaultLayout,
  ScreenShareOverlay = DefaultOverlay,
  ...controls
}: HostLivestreamProps) {
  const styles = useStyles();
  // The top bar is measured by its holder and by itself: the holder catches a bar that ignores
  // `onLayout`, the bar itself one that is pinned and leaves its holder without a height. A bar
  // left out from the start stays at 0, and then no camera floats.
  const [top, onTopLayout] = useBarHeight();
  const [bottom, onBottomLayout] = useBarHeight();
  useInCallAudio('video');
  return (
    <View {...aimedPresses} style={styles.container}>
      {/* What is pinned to an edge takes no notice of its parent's padding. */}
      <View style={common.fill}>
        {HostLivestreamTopView && (
          <View onLayout={onTopLayout} style={styles.topHolder}>
            <HostLivestreamTopView
              DurationBadge={DurationBadge}
              FollowerCount={FollowerCount}
              LiveIndicator={LiveIndicator}
              onLayout={onTopLayout}
            />
          </View>
        )}
        <FloatingCamera bottom={bottom} FloatingParticipantView={FloatingParticipantView} top={top} />
        {LivestreamLayout && <LivestreamLayout ScreenShareOverlay={ScreenShareOverlay} />}
        {HostLivestreamControls && <HostLivestreamControls {...controls} onLayout={onBottomLayout} />}
      </View>
    </View>
  );
}

/**
 * The slot of the theme comes last, so it can override even what `clearOfInsets` sets.
 */
const useStyles = createStyles((theme) => ({
  container: {
    ...clearOfInsets(theme),
    backgroundColor: theme.colors.sheetTertiary,
    flex: 1,
    ...theme.hostLivestream.container,
  },
  topHolder: { left: 0, position: 'absolute', right: 0, top: 0, zIndex: Z_INDEX.IN_FRONT },
}));
