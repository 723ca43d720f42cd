/*
 * Lays out the bar above a livestream, once for its host and once for its viewer, with one
 * function for the styles of both. The host has the duration at the start and the other badges at
 * the end, while the viewer has those badges at the start and the duration in the centre. A badge
 * that is not given falls back to the default one, and a null badge is left out. Only the host's
 * bar asks whether the call is on air before it shows the live badge.
 */
import { View, type ViewProps } from 'react-native';
import { useCallStateHooks } from '../../providers/bindings/callStateHooks';
import { createStyles } from '../../providers/theme/createStyles';
import type { CallTheme } from '../../providers/theme/defaultTheme';
import type { Piece } from '../shared/piece';
import {
  FollowerCount as DefaultCount,
  DurationBadge as DefaultDuration,
  LiveIndicator as DefaultLive,
  type DurationBadgeProps,
  type FollowerCountProps,
} from './badges';
import { AT_END, AT_START, barAt } from './barStyles';

export interface BadgePieces {
  DurationBadge?: Piece<DurationBadgeProps>;
  FollowerCount?: Piece<FollowerCountProps, never>;
  LiveIndicator?: Piece;
}

export type LivestreamTopViewProps = BadgePieces & Pick<ViewProps, 'onLayout'>;

/** Live, or broadcasting over HLS. */
export function useIsOnAir() {
  const { useIsCallHLSBroadcastingInProgress, useIsCallLive } = useCallStateHooks();
  // Read before the `||` and not inside it: on its right side the hook would be skipped while the
  // call is live, and the order of the hooks would change between renders.
  const isBroadcasting = useIsCallHLSBroadcastingInProgress();
  return useIsCallLive() || isBroadcasting;
}

export function HostLivestreamTopView({
  DurationBadge = DefaultDuration,
  FollowerCount = DefaultCount,
  LiveIndicator = DefaultLive,
  onLayout,
}: LivestreamTopViewProps) {
  const styles = useHostStyles();
  const isOnAir = useIsOnAir();
  return (
    <View onLayout={onLayout} style={styles.container}>
      <View style={styles.left}>{DurationBadge && <DurationBadge mode="host" />}</View>
      <View style={styles.center} />
      <View style={styles.right}>
        <View style={styles.liveInfo}>
          {isOnAir && LiveIndicator && <LiveIndicator />}
          {FollowerCount && <FollowerCount />}
        </View>
      </View>
    </View>
  );
}

export function ViewerLivestreamTopView({
  DurationBadge = DefaultDuration,
  FollowerCount = DefaultCount,
  LiveIndicator = DefaultLive,
  onLayout,
}: LivestreamTopViewProps) {
  const styles = useViewerStyles();
  return (
    <View onLayout={onLayout} style={styles.container}>
      <View style={styles.left}>
        <View style={styles.liveInfo}>
          {LiveIndicator && <LiveIndicator />}
          {FollowerCount && <FollowerCount />}
        </View>
      </View>
      <View style={styles.center}>{DurationBadge && <DurationBadge mode="viewer" />}</View>
      <View style={styles.right} />
    </View>
  );
}

/**
 * `centerShares` is the flex of the centre: 1 for the host, whose centre is empty, and 3 for the
 * viewer, whose duration stands there. The slot is spread last in each style, so the theme can
 * override the values before it.
 */
const topBar = (theme: CallTheme, slot: CallTheme['hostLivestreamTopView'], centerShares: number) =>
  ({
    container: {
      ...barAt('top', theme),
      borderBottomEndRadius: 8,
      borderBottomStartRadius: 8,
      ...slot.container,
    },
    left: { ...AT_START, ...slot.leftElement },
    center: { alignItems: 'center', flex: centerShares, ...slot.centerElement },
    right: { ...AT_END, ...slot.rightElement },
    liveInfo: { flexDirection: 'row', ...slot.liveInfo },
  }) as const;

const useHostStyles = createStyles((theme) => topBar(theme, theme.hostLivestreamTopView, 1));
const useViewerStyles = createStyles((theme) => topBar(theme, theme.viewerLivestreamTopView, 3));
