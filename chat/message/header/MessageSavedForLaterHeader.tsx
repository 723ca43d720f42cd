/*
 * Draws the fixed row for a reminder that has no time, with a bookmark and a label. It reads
 * nothing of the message, so the caller decides when it belongs on the screen.
 */
import { Text, View } from 'react-native';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { strongFinePrint } from '../../ui/textStyles';
import { META_ICON_SIZE, metaLine } from '../metaLine';
import { createLiftableStyles } from '../overlayStyles';

export function MessageSavedForLaterHeader() {
  const styles = useStyles();
  const { icons } = useComponentsContext();
  const { t } = useTranslationContext();
  return (
    <View aria-label="Message Saved For Later Header" style={styles.container}>
      <icons.Bookmark size={META_ICON_SIZE} stroke={styles.label.color} />
      <Text style={styles.label}>{t('message.savedForLater.text', 'Saved For Later')}</Text>
    </View>
  );
}

/**
 * The label's colour also paints the bookmark, so a theme that changes the one changes both. The
 * theme's styles come last for that reason.
 */
const useStyles = createLiftableStyles(({ messageItemView: { savedForLaterHeader }, semantics }, ink) => ({
  container: { ...metaLine, ...savedForLaterHeader.container },
  label: { ...strongFinePrint, color: ink(semantics.accentPrimary), ...savedForLaterHeader.label },
}));
