/*
 * Puts the call buttons together into the bars for an incoming, outgoing, previewed or joined
 * call. The bars hold no state of their own: the buttons do the work, and a result handler given
 * to a bar is passed down to the button that reports to it. One style hook at the end serves the
 * four bars and lets the theme's slots adjust them.
 */
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { createStyles } from '../../providers/theme/createStyles';
import { Z_INDEX } from '../../providers/theme/stacking';
import type { ResultHandler } from '../shared/operations';
import { AcceptCallButton, HangUpCallButton, RejectCallButton } from './callButtons';
import {
  ToggleAudioPreviewButton,
  ToggleAudioPublishingButton,
  ToggleCameraFaceButton,
  ToggleVideoPreviewButton,
  ToggleVideoPublishingButton,
} from './deviceButtons';

export interface IncomingCallControlsProps {
  /** Called after the join, with the error if it failed. */
  onAcceptCallHandler?: ResultHandler;
  /** Called after declining, with the error if it failed. */
  onRejectCallHandler?: ResultHandler;
}

/**
 * The reason is sent along with the rejection and tells a callee's refusal from a caller's
 * cancelling.
 */
export function IncomingCallControls({
  onAcceptCallHandler,
  onRejectCallHandler,
}: IncomingCallControlsProps) {
  const styles = useStyles();
  return (
    <View style={styles.incoming}>
      <RejectCallButton onRejectCallHandler={onRejectCallHandler} rejectReason="decline" />
      <AcceptCallButton onAcceptCallHandler={onAcceptCallHandler} />
    </View>
  );
}

export interface OutgoingCallControlsProps {
  /** Called after cancelling, with the error if it failed. */
  onHangupCallHandler?: ResultHandler;
}

/**
 * Giving up an unanswered call is a rejection with the reason `cancel`, so the hang-up handler is
 * passed on as the reject handler. That reason also makes the button's spoken name "Cancel call".
 */
export function OutgoingCallControls({ onHangupCallHandler }: OutgoingCallControlsProps) {
  const styles = useStyles();
  return (
    <View style={styles.outgoing}>
      <View style={styles.outgoingDevices}>
        <ToggleAudioPreviewButton />
        <ToggleVideoPreviewButton />
      </View>
      <RejectCallButton onRejectCallHandler={onHangupCallHandler} rejectReason="cancel" />
    </View>
  );
}

/**
 * Uses the preview toggles, which, unlike the publishing ones, show without any right to send.
 */
export function LobbyControls() {
  const styles = useStyles();
  return (
    <View style={styles.lobby}>
      <ToggleAudioPreviewButton />
      <ToggleVideoPreviewButton />
    </View>
  );
}

export interface CallControlsProps {
  landscape?: boolean;
  /** Called after leaving, with the error if it failed. */
  onHangupCallHandler?: ResultHandler;
  style?: StyleProp<ViewStyle>;
}

/** The bar of a joined call. */
export function CallControls({ landscape, onHangupCallHandler, style }: CallControlsProps) {
  const styles = useStyles();
  // `style` comes last, so a caller can override the padding that `landscape` picks.
  return (
    <View style={[styles.inCall, landscape ? styles.beside : styles.below, style]}>
      <ToggleVideoPublishingButton />
      <ToggleAudioPublishingButton />
      <ToggleCameraFaceButton />
      <HangUpCallButton onHangupCallHandler={onHangupCallHandler} />
    </View>
  );
}

const EVEN_ROW = { flexDirection: 'row', justifyContent: 'space-evenly' } as const;

/**
 * Where a slot is spread decides what a theme can change. After the built-in keys it overrides
 * them, but in `inCall` the `flexDirection` follows the slot, so no theme can turn that bar into a
 * column.
 */
const useStyles = createStyles(
  ({ callControls, colors, incomingCall, lobbyControls, outgoingCall, variants }) => ({
    incoming: { ...EVEN_ROW, alignItems: 'center', ...incomingCall.buttonGroup },
    outgoing: { alignItems: 'center', gap: variants.spacingSizes.lg, ...outgoingCall.buttonGroup },
    outgoingDevices: { ...EVEN_ROW, width: '100%', ...outgoingCall.deviceControlButtons },
    lobby: { ...EVEN_ROW, paddingTop: variants.spacingSizes.xs, ...lobbyControls.container },
    inCall: {
      alignItems: 'center',
      backgroundColor: colors.sheetPrimary,
      justifyContent: 'space-evenly',
      zIndex: Z_INDEX.IN_FRONT,
      ...callControls.container,
      flexDirection: 'row',
    },
    below: { paddingHorizontal: 0, paddingVertical: 12 },
    beside: { paddingHorizontal: 12, paddingVertical: 0 },
  }),
);
