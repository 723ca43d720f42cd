/*
 * Draws the lobby's join button and carries one press through to its end. A press sets
 * `isJoining`, then either hands over to `onPressHandler` or joins through `joinOrLog`, whose
 * boolean decides whether `onJoinCallHandler` runs. Label, colour and disabled state all follow
 * that one flag.
 */
import { useState } from 'react';
import { Pressable, Text } from 'react-native';
import type { Call } from '../../../clients/call';
import { useCall } from '../../providers/bindings/contexts';
import { useI18n } from '../../providers/i18n/I18nContext';
import { createStyles } from '../../providers/theme/createStyles';
import { logFailure } from '../shared/operations';
import { perCall } from '../shared/perCall';

export interface JoinCallButtonProps {
  /** Called once the call is joined. */
  onJoinCallHandler?: () => void;
  /** Takes the place of the join. The button then stays disabled. */
  onPressHandler?: () => void;
}

async function joinOrLog(call: Call | undefined): Promise<boolean> {
  try {
    await call?.join({ create: true });
    return true;
  } catch (error) {
    logFailure('JoinCallButton', 'Error joining call:')(error);
    return false;
  }
}

export const JoinCallButton = perCall(function JoinCallButton({
  onJoinCallHandler,
  onPressHandler,
}: JoinCallButtonProps) {
  const styles = useStyles();
  const { t } = useI18n();
  const call = useCall();
  const [isJoining, setJoining] = useState(false);

  async function join() {
    setJoining(true);
    // The early return skips the reset below, which is what keeps the button disabled on this
    // path.
    if (onPressHandler) return onPressHandler();
    const isJoined = await joinOrLog(call);
    // Reset before the handler runs, and outside the `try` in `joinOrLog`: a handler that throws
    // leaves the button usable and is not logged as a failed join.
    setJoining(false);
    if (isJoined) onJoinCallHandler?.();
  }

  return (
    <Pressable
      disabled={isJoining}
      onPress={join}
      role="button"
      style={isJoining ? styles.disabled : styles.enabled}
    >
      <Text style={styles.label}>{t(isJoining ? 'Joining...' : 'Join')}</Text>
    </Pressable>
  );
});

const useStyles = createStyles(({ colors, joinCallButton: slot, typefaces, variants }) => {
  // The slot is spread last and into both states, so a `backgroundColor` set there replaces the
  // enabled and the disabled colour alike.
  const button = (backgroundColor: string) => ({
    backgroundColor,
    borderRadius: variants.borderRadiusSizes.lg,
    marginTop: variants.spacingSizes.md,
    paddingVertical: variants.spacingSizes.sm,
    ...slot.container,
  });
  return {
    enabled: button(colors.buttonPrimary),
    disabled: button(colors.buttonDisabled),
    label: { color: colors.textPrimary, textAlign: 'center', ...typefaces.subtitleBold, ...slot.label },
  };
});
