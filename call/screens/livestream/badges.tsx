/*
 * Draws the badges of a livestream: the live mark, the number of participants and the running
 * time. Only the time keeps state. It is worked out from the session's start once, when it is
 * first drawn, and then counted up second by second without looking at the clock again. A new
 * start value therefore takes effect only through a remount.
 */
import { useEffect, useState } from 'react';
import { Text, View } from 'react-native';
import { humanize } from '../../../clients/call';
import { useCallStateHooks } from '../../providers/bindings/callStateHooks';
import { useCall } from '../../providers/bindings/contexts';
import { useI18n } from '../../providers/i18n/I18nContext';
import { Eye } from '../../providers/icons/icons';
import { createStyles } from '../../providers/theme/createStyles';
import { CENTRED, square } from '../shared/layout';
import { perCall } from '../shared/perCall';
import { formatRunningTime } from './times';
import { useEverySecond } from './useEverySecond';

export function LiveIndicator() {
  const styles = useStyles();
  const { t } = useI18n();
  return (
    <View style={styles.live}>
      <Text style={styles.liveLabel}>{t('Live')}</Text>
    </View>
  );
}

export interface FollowerCountProps {
  /** Writes 1234 as "1.2k". On unless it is switched off. */
  humanizeParticipantCount?: boolean;
}

export function FollowerCount({ humanizeParticipantCount = true }: FollowerCountProps) {
  const styles = useStyles();
  const { useParticipantCount } = useCallStateHooks();
  const count = useParticipantCount();
  return (
    <View style={styles.count}>
      <View style={styles.eye}>
        <Eye />
      </View>
      <Text style={styles.countLabel}>{humanizeParticipantCount ? humanize(count) : count}</Text>
    </View>
  );
}

export interface DurationBadgeProps {
  /** A host's time runs while the call is live, a viewer's for as long as it is shown. */
  mode: 'host' | 'viewer';
}

export const DurationBadge = perCall(function DurationBadge({ mode }: DurationBadgeProps) {
  const { useCallSession } = useCallStateHooks();
  // The key changes once, when the session becomes known. That remounts `RunningTime`, which
  // computes its first value again, now with the real start. Later updates of the session keep the
  // key and so do not reset the count.
  const session = useCallSession();
  // A screen is often drawn before its call is loaded, and no event tells of a stream that is live by then.
  return (
    <RunningTime key={session ? 'loaded' : 'unknown'} mode={mode} startedAt={session?.live_started_at} />
  );
});

/**
 * A start 61,500 ms ago gives 61 whole seconds, and two ticks later 63, shown as 01:03. A start
 * that seems to lie 9 seconds ahead gives -9, which is raised to 0.
 */
function RunningTime({ mode, startedAt }: DurationBadgeProps & { startedAt?: string }) {
  const styles = useStyles();
  // The phone's clock may lag behind the service's.
  const [seconds, setSeconds] = useState(() =>
    startedAt ? Math.max(0, Math.floor((Date.now() - Date.parse(startedAt)) / 1000)) : 0,
  );
  const isHostLive = useIsHostLive(mode === 'host');
  // A host's count stands still while the call is not live and goes on from the same number
  // afterwards. A viewer's runs even if no start is known, then from 0.
  useEverySecond(isHostLive || mode === 'viewer', () => setSeconds((before) => before + 1));
  return (
    <View style={styles.duration}>
      <View style={styles.dot} />
      <Text style={styles.durationLabel}>{formatRunningTime(seconds)}</Text>
    </View>
  );
}

/**
 * Reads the state once on subscribing and follows the events from there. For a viewer it
 * subscribes to nothing and stays false.
 */
function useIsHostLive(isHost: boolean) {
  const call = useCall();
  const [isLive, setLive] = useState(false);
  useEffect(() => {
    if (!call || !isHost) return;
    const { session } = call.state;
    // Without a session the second half compares undefined with null, so an unloaded call does not
    // count as live.
    setLive(Boolean(session?.live_started_at) && session?.live_ended_at === null);
    const stops = [
      call.on('call.live_started', () => setLive(true)),
      call.on('call.updated', (event) => {
        // An update can only stop the time; to run again it takes `call.live_started`.
        if (event.call.session?.live_ended_at !== null) setLive(false);
      }),
    ];
    // The reset matters when the call goes away or the mode changes to viewer: the effect then
    // returns early, and an old true would remain.
    return () => {
      for (const stop of stops) stop();
      setLive(false);
    };
  }, [call, isHost]);
  return isLive;
}

/**
 * The theme's own slot is spread last in each style, so it overrides the values before it. `live`
 * rounds its start corners and `count` its end corners, so side by side they read as one shape.
 * Digits of equal width keep the time from jittering.
 */
const useStyles = createStyles(
  ({ colors, durationBadge, followerCount, liveIndicator, typefaces, variants }) => {
    const { sm, xs } = variants.spacingSizes;
    const radius = variants.borderRadiusSizes.sm;
    const badge = { ...CENTRED, backgroundColor: colors.sheetTertiary, flexDirection: 'row' } as const;
    const text = { color: colors.textPrimary, includeFontPadding: false, textAlign: 'center' } as const;
    const figure = { ...text, flexShrink: 1, fontSize: variants.fontSizes.md, fontWeight: '600' } as const;
    return {
      live: {
        backgroundColor: colors.buttonPrimary,
        borderBottomStartRadius: radius,
        borderTopStartRadius: radius,
        justifyContent: 'center',
        padding: sm,
        ...liveIndicator.container,
      },
      liveLabel: { ...text, ...typefaces.subtitleBold, ...liveIndicator.label },
      count: {
        ...badge,
        borderBottomEndRadius: 4,
        borderTopEndRadius: 4,
        paddingHorizontal: sm,
        paddingVertical: 4,
        ...followerCount.container,
      },
      eye: { ...square(variants.iconSizes.sm), ...followerCount.icon },
      countLabel: { ...figure, marginStart: xs, ...followerCount.label },
      duration: { ...badge, borderRadius: radius, padding: sm, ...durationBadge.container },
      dot: {
        ...square(10),
        backgroundColor: colors.iconWarning,
        borderRadius: 5,
        marginEnd: xs,
        ...durationBadge.icon,
      },
      durationLabel: { ...figure, fontVariant: ['tabular-nums'], paddingStart: xs, ...durationBadge.label },
    };
  },
);
