import { useState } from 'react';
import { Pressable, Text } from 'react-native';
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
    if (onPressHandler) return onPressHandler();
    try {
      await call?.join({ create: true });
      onJoinCallHandler?.();
    } catch (error) {
      logFailure('JoinCallButton', 'Error joining call:')(error);
    }
    setJoining(false);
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
