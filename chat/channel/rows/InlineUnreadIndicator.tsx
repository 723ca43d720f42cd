/*
 * Draws the band that separates unread messages from those before them. With a count it gives the
 * number in the singular or plural, and otherwise a plain label. The theme's entries come last in
 * the styles and so override the band's lines and colours.
 */
import { Text, View } from 'react-native';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { createStyles } from '../../theme/createStyles';
import { captionBox, captionText } from './captionStyles';

export interface InlineUnreadIndicatorProps {
  unreadCount?: number;
}

export function InlineUnreadIndicator({ unreadCount }: InlineUnreadIndicatorProps) {
  const styles = useStyles();
  const { t } = useTranslationContext();
  // Zero is falsy, so it gets the label just as a missing count does: 1 gives "1 unread message",
  // 0 gives "Unread Messages".
  const text = unreadCount
    ? t('messageList.newMessages.text', {
        count: unreadCount,
        defaultValue_one: '{{count}} unread message',
        defaultValue_other: '{{count}} unread messages',
      })
    : t('messageList.unreadMessages.label', 'Unread Messages');

  return (
    <View aria-label="Inline unread indicator" style={styles.container} testID="inline-unread-indicator">
      <Text style={styles.text}>{text}</Text>
    </View>
  );
}

const useStyles = createStyles(({ messageList: { inlineUnreadIndicator }, semantics }) => ({
  container: {
    ...captionBox(semantics),
    borderBottomWidth: 1,
    borderColor: semantics.borderCoreSubtle,
    borderTopWidth: 1,
    ...inlineUnreadIndicator.container,
  },
  text: { ...captionText(semantics), ...inlineUnreadIndicator.text },
}));
