/*
 * Draws a bar with one centred, translated line saying that the member can't send messages here.
 * It checks no permission itself, so whoever renders it has to decide when it applies.
 */
import { Text, View } from 'react-native';
import { useTranslationContext } from '../root/i18n/TranslationContext';
import { createStyles } from '../theme/createStyles';
import { centred } from '../ui/shapes';
import { bodyText } from '../ui/textStyles';

export function SendMessageDisallowedIndicator() {
  const styles = useStyles();
  const { t } = useTranslationContext();
  return (
    <View style={styles.bar} testID="send-message-disallowed-indicator">
      <Text style={styles.text}>
        {t('messageInput.sendMessageDisallowed.text', "You can't send messages in this channel")}
      </Text>
    </View>
  );
}

/**
 * The theme's slots are spread last, so a themed container or text style wins over the height and
 * colours set here.
 */
const useStyles = createStyles(
  ({ messageComposer: { sendMessageDisallowedIndicator: slot }, semantics }) => ({
    bar: { ...centred, backgroundColor: semantics.backgroundCoreApp, height: 48, ...slot.container },
    text: { ...bodyText, color: semantics.textPrimary, textAlign: 'center', ...slot.text },
  }),
);
