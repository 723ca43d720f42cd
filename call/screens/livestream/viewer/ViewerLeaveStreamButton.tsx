/*
 * Draws the button with which a viewer leaves a livestream. A press runs the app's handler if
 * there is one, and otherwise leaves the call. While the leaving is under way, a spinner takes the
 * place of the phone icon.
 */
import { ActivityIndicator, View } from 'react-native';
import { useCall } from '../../../providers/bindings/contexts';
import { useI18n } from '../../../providers/i18n/I18nContext';
import { PhoneDown } from '../../../providers/icons/icons';
import { createStyles } from '../../../providers/theme/createStyles';
import { Z_INDEX } from '../../../providers/theme/stacking';
import { useTheme } from '../../../providers/theme/ThemeContext';
import { CENTRED, square } from '../../shared/layout';
import { logFailure, useBusy } from '../../shared/operations';
import { Touchable } from '../../shared/Touchable';

export interface ViewerLeaveStreamButtonProps {
  /** Takes the place of leaving the call. */
  onLeaveStreamHandler?: () => void;
}

export function ViewerLeaveStreamButton({ onLeaveStreamHandler }: ViewerLeaveStreamButtonProps) {
  const { colors, variants } = useTheme().theme;
  const styles = useStyles();
  const { t } = useI18n();
  const call = useCall();
  // An app's handler does not go through `whileLeaving`, so the spinner belongs to the built-in
  // way of leaving alone.
  const [isLeaving, whileLeaving] = useBusy();

  // Does nothing without a call. A rejected leave is caught and logged here, since the press
  // handler returns no promise on which a caller could catch it.
  function leave() {
    if (call)
      whileLeaving(call.leave()).catch(logFailure('ViewerLeaveStreamButton', 'Error stopping livestream'));
  }

  return (
    <Touchable
      aria-label={t('Leave Stream')}
      onPress={onLeaveStreamHandler ?? leave}
      style={styles.container}
    >
      <View style={styles.icon}>
        {isLeaving ? (
          <ActivityIndicator color={colors.iconPrimary} />
        ) : (
          <PhoneDown color={colors.iconPrimary} size={variants.iconSizes.sm} />
        )}
      </View>
    </Touchable>
  );
}

const useStyles = createStyles(({ colors, variants, viewerLeaveStreamButton: slot }) => ({
  container: slot.container,
  icon: {
    ...CENTRED,
    ...square(variants.buttonSizes.xs),
    backgroundColor: colors.buttonSecondary,
    borderRadius: variants.borderRadiusSizes.sm,
    zIndex: Z_INDEX.IN_FRONT,
    ...slot.icon,
  },
}));
