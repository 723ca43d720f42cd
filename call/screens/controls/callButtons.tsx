/*
 * Buttons that join, reject and leave the call held in context. A press starts the call's own
 * promise and hands it to `reportResult`, which logs a failure and tells the caller's handler how
 * it ended. Accept and reject also pass that work to `whileBusy`, which keeps them disabled until
 * it settles. A given `onPressHandler` replaces all of this, so the call is then left alone and no
 * result is reported.
 */
import { CallingState, type RejectReason } from '../../../clients/call';
import { useCallStateHooks } from '../../providers/bindings/callStateHooks';
import { useCall } from '../../providers/bindings/contexts';
import { Phone, PhoneDown } from '../../providers/icons/icons';
import { ButtonTestIds } from '../../providers/testIds';
import { useTheme } from '../../providers/theme/ThemeContext';
import { logFailure, type ResultHandler, reportResult, useBusy } from '../shared/operations';
import { perCall } from '../shared/perCall';
import { type ControlProps, IconButton } from './IconButton';

/**
 * Gives no call once it has been left, so a further press on reject or hang-up does nothing
 * instead of leaving twice.
 */
function useCallToLeave() {
  const call = useCall();
  const { useCallCallingState } = useCallStateHooks();
  return useCallCallingState() === CallingState.LEFT ? undefined : call;
}

export interface AcceptCallButtonProps extends ControlProps {
  /** Called after the join, with the error if it failed. */
  onAcceptCallHandler?: ResultHandler;
}

/**
 * `perCall` ties the busy state to the call: when the view is given the next call, its button is
 * enabled even while the earlier join is still pending.
 */
export const AcceptCallButton = perCall(function AcceptCallButton({
  onAcceptCallHandler,
  onPressHandler,
}: AcceptCallButtonProps) {
  const { acceptCallButton, colors, variants } = useTheme().theme;
  const call = useCall();
  const [isBusy, whileBusy] = useBusy();

  function accept() {
    if (!call) return;
    whileBusy(
      reportResult(call.join(), logFailure('AcceptCallButton', 'Error joining Call'), onAcceptCallHandler),
    );
  }

  return (
    <IconButton
      color={colors.buttonSuccess}
      disabled={isBusy}
      Icon={Phone}
      iconSize={variants.iconSizes.lg}
      name="Accept call"
      onPress={onPressHandler ?? accept}
      size={variants.buttonSizes.md}
      style={acceptCallButton}
    />
  );
});

export interface RejectCallButtonProps extends ControlProps {
  /** Called after the rejection, with the error if it failed. */
  onRejectCallHandler?: ResultHandler;
  /**
   * Also picks the spoken name: only `cancel` reads "Cancel call", and a missing reason reads
   * "Decline call".
   */
  rejectReason?: RejectReason;
  size?: number;
}

export function RejectCallButton({
  onPressHandler,
  onRejectCallHandler,
  rejectReason,
  size,
}: RejectCallButtonProps) {
  const { colors, rejectCallButton, variants } = useTheme().theme;
  const call = useCallToLeave();
  const [isBusy, whileBusy] = useBusy();

  function reject() {
    if (!call) return;
    const leaving = call.leave({ reject: true, reason: rejectReason });
    whileBusy(
      reportResult(leaving, logFailure('RejectCallButton', 'Error rejecting Call'), onRejectCallHandler),
    );
  }

  return (
    <IconButton
      color={colors.buttonWarning}
      disabled={isBusy}
      Icon={PhoneDown}
      iconSize={variants.iconSizes.lg}
      name={rejectReason === 'cancel' ? 'Cancel call' : 'Decline call'}
      onPress={onPressHandler ?? reject}
      size={size ?? variants.buttonSizes.md}
      style={rejectCallButton}
    />
  );
}

export interface HangUpCallButtonProps extends ControlProps {
  /** Called after leaving, with the error if it failed. */
  onHangupCallHandler?: ResultHandler;
  size?: number;
}

/**
 * Leaves without rejecting and, unlike the two above, stays enabled meanwhile. Without `size` it
 * takes the round button's own fallback, 44 in the default theme, where accept and reject take 60.
 */
export function HangUpCallButton({ onHangupCallHandler, onPressHandler, size }: HangUpCallButtonProps) {
  const { colors, hangupCallButton, variants } = useTheme().theme;
  const call = useCallToLeave();

  function hangUp() {
    if (!call) return;
    reportResult(call.leave(), logFailure('HangUpCallButton', 'Error leaving Call'), onHangupCallHandler);
  }

  return (
    <IconButton
      color={colors.buttonWarning}
      Icon={PhoneDown}
      iconSize={variants.iconSizes.md}
      name="Hang up"
      onPress={onPressHandler ?? hangUp}
      size={size}
      style={hangupCallButton}
      testID={ButtonTestIds.HANG_UP_CALL}
    />
  );
}
