/*
 * Draws a system message as its text followed by its date, in the row styles made for messages of
 * this kind. The caller's style comes after those and wins.
 */
import { type StyleProp, Text, View, type ViewStyle } from 'react-native';
import type { Message } from '../../../clients/chat';
import { getDateString } from '../../root/i18n/dates';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { useSystemRowStyles } from './useSystemRowStyles';

export interface MessageSystemProps {
  message: Message;
  style?: StyleProp<ViewStyle>;
}

export function MessageSystem({ message, style }: MessageSystemProps) {
  const styles = useSystemRowStyles();
  const { t, tDateTimeParser } = useTranslationContext();
  // The format is looked up under this row's own translation key. If no date comes back, the row
  // holds the text alone.
  const date = getDateString({
    messageCreatedAt: message.created_at,
    t,
    tDateTimeParser,
    timestampTranslationKey: 'timestamp.MessageSystem',
  });

  return (
    <View style={[styles.container, style]} testID="message-system">
      <Text style={styles.text}>{message.text}</Text>
      {date ? <Text style={[styles.text, styles.dateText]}>{date}</Text> : null}
    </View>
  );
}

MessageSystem.displayName = 'MessageSystem{messageList{messageSystem}}';
