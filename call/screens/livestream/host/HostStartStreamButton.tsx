/*
 * Starts and ends a livestream with one button, whose look and action follow whether the call is
 * on air. A press runs `start` or `end`, and until the requests are answered the button is
 * disabled and shows a spinner. Then the matching handler is called, or the failure is logged. The
 * button never notes by itself that it is live, so after a failure it still shows the state of the
 * call.
 */
import { ActivityIndicator, Text, View } from 'react-native';
import { type Call, isInCall, TrackType, videoLoggerSystem } from '../../../../clients/call';
import { useRenewal } from '../../../../platform';
import { useCall } from '../../../providers/bindings/contexts';
import { useI18n } from '../../../providers/i18n/I18nContext';
import { EndBroadcastIcon, StartStreamIcon } from '../../../providers/icons/icons';
import { createStyles } from '../../../providers/theme/createStyles';
import { useTheme } from '../../../providers/theme/ThemeContext';
import { CENTRED, square } from '../../shared/layout';
import { logFailure, useBusy } from '../../shared/operations';
import { perCall } from '../../shared/perCall';
import { Touchable } from '../../shared/Touchable';
import { useIsOnAir } from '../topViews';

export interface HostStartStreamButtonProps {
  /** Keeps sending the camera and the shared screen after the livestream has ended. */
  disableStopPublishedStreamsOnEndStream?: boolean;
  /** Broadcasts over HLS too. */
  hls?: boolean;
  onEndStreamHandler?: () => void;
  onStartStreamHandler?: () => void;
}

/**
 * Going live comes first. If HLS then fails, the call stays live: the start handler is not called,
 * yet the button already offers to stop. The warning below does not hold anything up.
 */
async function start(call: Call | undefined, { hls }: HostStartStreamButtonProps) {
  if (call && !isInCall(call.state.callingState))
    videoLoggerSystem
      .getLogger('HostStartStreamButton')
      .warn('The livestream starts empty: join the call first, or nothing is sent');
  await call?.goLive();
  if (hls) await call?.startHLS();
}

/**
 * The steps run one after another, and one that fails skips the rest: if a track cannot be
 * unpublished, the livestream goes on. Audio is not stopped here.
 */
async function end(
  call: Call | undefined,
  { disableStopPublishedStreamsOnEndStream, hls }: HostStartStreamButtonProps,
) {
  if (!disableStopPublishedStreamsOnEndStream) {
    await call?.stopPublish(TrackType.VIDEO);
    await call?.stopPublish(TrackType.SCREEN_SHARE);
  }
  // Stopping the broadcast ends the live state with it.
  await (hls ? call?.stopHLS() : call?.stopLive());
}

/**
 * Hidden from screen readers, as the text beside it already says that something is loading.
 */
const Spinner = () => <ActivityIndicator aria-hidden size={useTheme().theme.variants.iconSizes.xs} />;

/**
 * `color` names one of the theme's colours and `text` a translation key; both are looked up while
 * drawing.
 */
const LOOKS = {
  busy: { color: 'sheetTertiary', Icon: Spinner, text: 'Loading...' },
  live: { color: 'buttonWarning', Icon: EndBroadcastIcon, text: 'Stop Livestream' },
  idle: { color: 'buttonPrimary', Icon: StartStreamIcon, text: 'Start Livestream' },
} as const;

/** Takes the call live, and ends the livestream again. */
export const HostStartStreamButton = perCall(function HostStartStreamButton(
  props: HostStartStreamButtonProps,
) {
  const { colors } = useTheme().theme;
  const styles = useStyles();
  const { t } = useI18n();
  const call = useCall();
  const isOnAir = useIsOnAir();
  // Belongs to one call, thanks to `perCall`: a call that is still being started does not keep the
  // button of the next one disabled.
  const [isBusy, whileBusy] = useBusy();
  // A second tap on "Start" must not end the livestream and switch the camera off.
  useRenewal(isOnAir);

  function press() {
    // Action, handler and message are picked together from the state at the moment of the press,
    // so a change while the request runs cannot mix them.
    const [sequence, onDone, failure] = isOnAir
      ? [end, props.onEndStreamHandler, 'Error stopping livestream']
      : [start, props.onStartStreamHandler, 'Error starting livestream'];
    // The failure callback is the second argument of `then`, so an error thrown by the app's
    // handler is not logged as a failed start or stop.
    whileBusy(sequence(call, props)).then(() => onDone?.(), logFailure('HostStartStreamButton', failure));
  }

  const atRest = isOnAir ? LOOKS.live : LOOKS.idle;
  const { color, Icon, text } = isBusy ? LOOKS.busy : atRest;
  return (
    <Touchable
      disabled={isBusy}
      onPress={press}
      style={[{ backgroundColor: colors[color] }, styles.container]}
    >
      <View style={styles.icon}>
        <Icon />
      </View>
      <Text style={styles.text}>{t(text)}</Text>
    </Touchable>
  );
});

const useStyles = createStyles(({ colors, hostStartStreamButton: slot, typefaces, variants }) => ({
  container: { ...CENTRED, borderRadius: 4, flexDirection: 'row', padding: 8, ...slot.container },
  icon: { ...square(variants.iconSizes.xs), ...slot.icon },
  text: {
    color: colors.textPrimary,
    includeFontPadding: false,
    marginStart: 8,
    ...typefaces.subtitleBold,
    ...slot.text,
  },
}));
