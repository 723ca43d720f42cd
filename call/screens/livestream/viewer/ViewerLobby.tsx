/*
 * Fills the screen while a viewer is not watching: with an error, a spinner, the wait for the
 * start or a button for joining by hand. The call's data is requested once for each call, and a
 * failure of that request outranks the other contents. During the wait there is a countdown if a
 * start time is known, and the number of participants if there are any.
 */
import { useEffect, useReducer, useState } from 'react';
import { ActivityIndicator, Button, Text, View } from 'react-native';
import { CallingState } from '../../../../clients/call';
import { useCallStateHooks } from '../../../providers/bindings/callStateHooks';
import { useCall } from '../../../providers/bindings/contexts';
import { useI18n } from '../../../providers/i18n/I18nContext';
import { createStyles } from '../../../providers/theme/createStyles';
import { useTheme } from '../../../providers/theme/ThemeContext';
import { CENTRED } from '../../shared/layout';
import { logFailure } from '../../shared/operations';
import { formatCountdown } from '../times';
import { useEverySecond } from '../useEverySecond';

/** What a viewer sees until the livestream is live and joined. */
export function ViewerLobby({ isLive }: { isLive: boolean }) {
  const styles = useStyles();
  return (
    <View style={styles.container}>
      <Content isLive={isLive} />
    </View>
  );
}

function Content({ isLive }: { isLive: boolean }) {
  const { colors } = useTheme().theme;
  const styles = useStyles();
  const { t } = useI18n();
  const call = useCall();
  const { useCallCallingState } = useCallStateHooks();
  const isJoining = useCallCallingState() === CallingState.JOINING;
  // Nothing sets this back to false, so the error sentence stays for as long as this component is
  // mounted.
  const [hasFailed, setFailed] = useState(false);

  // A failed `get` replaces the whole content, whereas a failed join by the button below is only
  // logged and leaves the button there for another try.
  useEffect(() => {
    call?.get().catch((error) => {
      logFailure('ViewerLobby', 'Error getting call:')(error);
      setFailed(true);
    });
  }, [call]);

  if (hasFailed)
    return <Text style={styles.text}>{t('Error joining the livestream. Please try again later.')}</Text>;
  // Asked before `isLive`, so a viewer who joins ahead of the start sees the spinner and not the
  // wait.
  if (isJoining)
    return <ActivityIndicator aria-label={t('Joining...')} color={colors.textPrimary} size="large" />;
  if (!isLive) return <BeforeTheStart />;
  // Reached when the call is live but not joined, for instance after the viewer has left it, when
  // the automatic join no longer acts.
  return (
    <>
      <Text style={styles.text}>{t('Livestream is still in progress')}</Text>
      <Button
        onPress={() => call?.join().catch(logFailure('ViewerLobby', 'Error joining call:'))}
        title={t('Join Livestream')}
      />
    </>
  );
}

function BeforeTheStart() {
  const styles = useStyles();
  const { t } = useI18n();
  const { useCallStartsAt, useParticipants } = useCallStateHooks();
  // The time is also the key of the countdown below. A start that is moved thus mounts a new
  // countdown; the old one, once at zero, has stopped ticking and would stay there.
  const startsAt = useCallStartsAt();
  const early = useParticipants().length;
  return (
    <>
      <Text style={styles.text}>
        {t(startsAt ? 'Livestream will start in:' : 'Livestream will start soon')}
      </Text>
      {startsAt && <Countdown key={startsAt.getTime()} to={startsAt} />}
      {early > 0 && <Text style={styles.early}>{`${early} ${t('participants have joined early')}`}</Text>}
    </>
  );
}

function Countdown({ to }: { to: Date }) {
  const styles = useStyles();
  // Serves as the reducer and as its initialiser. It ignores the previous value and reads the
  // clock, so delays do not add up: a tick that comes after 1200 ms takes 1200 ms off, not 1000.
  const remainingNow = () => to.getTime() - Date.now();
  const [remaining, tick] = useReducer(remainingNow, undefined, remainingNow);
  // The ticking ends with the first value that is not above zero, and `formatCountdown` shows a
  // negative one as "0:00".
  useEverySecond(remaining > 0, tick);
  return <Text style={styles.countdown}>{formatCountdown(remaining)}</Text>;
}

const useStyles = createStyles(({ colors, variants: { fontSizes, spacingSizes } }) => ({
  container: { ...CENTRED, backgroundColor: colors.sheetPrimary, flex: 1, padding: spacingSizes.lg },
  text: { color: colors.textPrimary, fontSize: fontSizes.lg, margin: spacingSizes.md, textAlign: 'center' },
  countdown: {
    color: colors.textPrimary,
    fontSize: fontSizes.xl,
    fontVariant: ['tabular-nums'],
    fontWeight: 'bold',
    marginBottom: spacingSizes.md,
    textAlign: 'center',
  },
  early: { color: colors.textSecondary, fontSize: fontSizes.md, marginBottom: spacingSizes.sm },
}));
