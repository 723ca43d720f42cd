/*
 * Shows a notice that the screen is being shared, with a button that ends the sharing. The panel
 * keeps no state of its own: a press goes straight to the call's screen share, and a failure goes
 * to the log. The button therefore stays usable after a failed attempt, and a second press simply
 * tries again.
 */
import { Text, View } from 'react-native';
import { useCall } from '../../providers/bindings/contexts';
import { useI18n } from '../../providers/i18n/I18nContext';
import { StopScreenShare } from '../../providers/icons/icons';
import { createStyles } from '../../providers/theme/createStyles';
import { useTheme } from '../../providers/theme/ThemeContext';
import { CENTRED, square } from '../shared/layout';
import { logFailure } from '../shared/operations';
import { Touchable } from '../shared/Touchable';

/** Stands in place of the own shared screen, which would show itself without end. */
export function ScreenShareOverlay() {
  const { colors, variants } = useTheme().theme;
  const styles = useStyles();
  const { t } = useI18n();
  const call = useCall();
  // Without a call the optional chain ends at once, so neither disable nor catch runs and the
  // press does nothing. The catch keeps a rejected stop from becoming an unhandled rejection.
  const stop = () =>
    call?.screenShare
      .disable(true)
      .catch(logFailure('ScreenShareOverlay', 'Error stopping the screen share'));
  return (
    <View style={styles.container}>
      <Text style={styles.text}>{t('You are sharing your screen with everyone')}</Text>
      <Touchable onPress={stop} style={styles.button}>
        <View style={styles.buttonIcon}>
          <StopScreenShare color={colors.iconPrimary} size={variants.iconSizes.xs} />
        </View>
        <Text style={styles.buttonText}>{t('Stop Screen Sharing')}</Text>
      </Touchable>
    </View>
  );
}

const useStyles = createStyles(({ colors, screenshareOverlay: slot, typefaces, variants }) => ({
  container: { ...CENTRED, backgroundColor: colors.sheetTertiary, flex: 1, ...slot.container },
  text: { color: colors.textPrimary, textAlign: 'center', ...typefaces.subtitleBold, ...slot.text },
  button: {
    ...CENTRED,
    backgroundColor: colors.sheetSecondary,
    borderRadius: 8,
    flexDirection: 'row',
    marginTop: 16,
    padding: 8,
    ...slot.button,
  },
  buttonIcon: { ...square(variants.iconSizes.xs), ...slot.buttonIcon },
  buttonText: { color: colors.textPrimary, includeFontPadding: false, marginStart: 8, ...slot.buttonText },
}));
