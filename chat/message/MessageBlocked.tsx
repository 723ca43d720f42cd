/*
 * Draws a blocked message's text as a plain row that shares its props, styles and test id with the
 * list's system messages; a style from the caller is laid over the container.
 */
import { Text, View } from 'react-native';
import type { MessageSystemProps } from '../channel/rows/MessageSystem';
import { useSystemRowStyles } from '../channel/rows/useSystemRowStyles';

export type MessageBlockedProps = MessageSystemProps;

/** Stands in place of a message that the service blocked. */
export function MessageBlocked({ message, style }: MessageBlockedProps) {
  const styles = useSystemRowStyles();
  return (
    <View style={[styles.container, style]} testID="message-system">
      <Text style={styles.text}>{message.text}</Text>
    </View>
  );
}

MessageBlocked.displayName = 'MessageBlocked{messageList{messageBlocked}}';
