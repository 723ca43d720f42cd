/*
 * Draws a full screen with one sentence, and a back button above it if there is a handler for it.
 * The indicators for a call that was left and one in preparation just translate their sentence and
 * hand it on to the shared component.
 */
import { Text, View } from 'react-native';
import { useI18n } from '../../providers/i18n/I18nContext';
import { Back } from '../../providers/icons/icons';
import { createStyles } from '../../providers/theme/createStyles';
import { useTheme } from '../../providers/theme/ThemeContext';
import { CENTRED, clearOfInsets, square } from '../shared/layout';
import { Touchable } from '../shared/Touchable';

/**
 * Without the handler no button is drawn, so the user has no way back from within the screen.
 */
export interface IndicatorProps {
  /** Brings a back button. */
  onBackPress?: () => void;
}

export function CallLeftIndicator({ onBackPress }: IndicatorProps) {
  const { t } = useI18n();
  return <TextBasedIndicator onBackPress={onBackPress} text={t('You have left the call')} />;
}

export function CallPreparingIndicator({ onBackPress }: IndicatorProps) {
  const { t } = useI18n();
  return <TextBasedIndicator onBackPress={onBackPress} text={t('Preparing call')} />;
}

/** A whole screen for one sentence. */
export function TextBasedIndicator({ onBackPress, text }: IndicatorProps & { text: string }) {
  const { colors } = useTheme().theme;
  const styles = useStyles();
  const { t } = useI18n();
  return (
    <View style={styles.container}>
      {onBackPress && (
        <Touchable aria-label={t('Back')} hitSlop={12} onPress={onBackPress} style={styles.back}>
          <Back color={colors.iconPrimary} />
        </Touchable>
      )}
      <View style={styles.middle}>
        <Text style={styles.text}>{text}</Text>
      </View>
    </View>
  );
}

/**
 * There is no slot for these parts, so a theme reaches them only through its colours, typefaces,
 * variants and insets. The 24 of `text` holds only if `heading6` brings no size, as the typeface
 * is spread after it.
 */
const useStyles = createStyles((theme) => {
  const { colors, typefaces, variants } = theme;
  // `middle` takes the height that the back button leaves, so the sentence stands a little lower
  // when there is one.
  return {
    container: { ...clearOfInsets(theme), backgroundColor: colors.sheetTertiary, flex: 1 },
    back: { ...square(variants.iconSizes.md), margin: 8, marginTop: 16 },
    middle: { ...CENTRED, flex: 1 },
    text: { color: colors.textPrimary, fontSize: 24, textAlign: 'center', ...typefaces.heading6 },
  };
});
