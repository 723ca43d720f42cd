import { type StyleProp, Text, View, type ViewStyle } from 'react-native';
import type { Message } from '../../clients/chat';
import { createStyles } from '../theme/createStyles';
import { primitives } from '../theme/tokens/primitives';

export interface MessageBlockedProps {
  message: Message;
  style?: StyleProp<ViewStyle>;
}

/** Stands in place of a message that the service blocked. */
export function MessageBlocked({ message, style }: MessageBlockedProps) {
  const styles = useStyles();
  return (
    <View style={[styles.container, style]} testID="message-system">
      <Text style={styles.text}>{message.text}</Text>
    </View>
  );
}

MessageBlocked.displayName = 'MessageBlocked{messageList{messageBlocked}}';

const useStyles = createStyles(({ messageItemView: { messageBlocked }, semantics }) => ({
  container: {
    alignItems: 'center',
    backgroundColor: semantics.backgroundCoreSurfaceSubtle,
    borderColor: semantics.borderCoreSubtle,
    borderRadius: primitives.radiusXl,
    borderWidth: 1,
    marginVertical: primitives.spacingXs,
    paddingHorizontal: primitives.spacingSm,
    paddingVertical: primitives.spacingXs,
    ...messageBlocked.container,
  },
  text: {
    color: semantics.chatTextSystem,
    fontSize: primitives.typographyFontSizeXs,
    fontWeight: primitives.typographyFontWeightRegular,
    lineHeight: primitives.typographyLineHeightTight,
    textAlign: 'center',
    ...messageBlocked.text,
  },
}));
