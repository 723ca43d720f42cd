import { Text, View } from 'react-native';
import type { Message } from '../../../clients/chat';
import { useMessagePreviewIcon, useMessagePreviewText } from '../../root/message-preview/useMessagePreview';
import { createStyles } from '../../theme/createStyles';
import { useTheme } from '../../theme/ThemeContext';
import { primitives } from '../../theme/tokens/primitives';
import { finePrint } from '../../ui/textStyles';
import { row } from '../look';

export interface ReplyMessageViewProps {
  /** Draws in the text colour of outgoing bubbles. */
  isMyMessage?: boolean;
  message: Message;
}

/** A message in one line. */
export function ReplyMessageView({ isMyMessage = false, message }: ReplyMessageViewProps) {
  const styles = useStyles();
  const { semantics } = useTheme().theme;
  const Icon = useMessagePreviewIcon({ message });
  const text = useMessagePreviewText({ message });
  const color = isMyMessage ? semantics.chatTextOutgoing : semantics.chatTextIncoming;
  return (
    <View style={styles.container}>
      {Icon && (
        <View>
          <Icon height={12} stroke={color} width={12} />
        </View>
      )}
      <Text numberOfLines={1} style={[{ color }, styles.subtitle]}>
        {text}
      </Text>
    </View>
  );
}

const useStyles = createStyles(({ reply: { messagePreview } }) => ({
  container: { ...row, gap: primitives.spacingXxs, maxWidth: '100%', ...messagePreview.container },
  subtitle: { ...finePrint, flexShrink: 1, ...messagePreview.subtitle },
}));
