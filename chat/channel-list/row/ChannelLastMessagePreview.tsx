/*
 * Draws the single line that sums up a message in a channel row. Two hooks work out the icon and
 * the words from the same message; what is left here is to choose the colours and fit the text on
 * one line. A deleted message is toned down in both its icon and its text.
 */
import { Text } from 'react-native';
import type { PreviewedMessage } from '../../root/message-preview/previewRules';
import { useMessagePreviewIcon, useMessagePreviewText } from '../../root/message-preview/useMessagePreview';
import { createStyles } from '../../theme/createStyles';
import { useTheme } from '../../theme/ThemeContext';
import { Box } from '../../ui/box/Box';
import { LINE_ICON_SIZE, lineText, shrinkingLine } from './look';

export interface ChannelLastMessagePreviewProps {
  message?: PreviewedMessage;
}

/** A message or a draft in one line, behind the icon of its kind. */
export function ChannelLastMessagePreview({ message }: ChannelLastMessagePreviewProps) {
  const styles = useStyles();
  const { textSecondary, textTertiary } = useTheme().theme.semantics;
  const Icon = useMessagePreviewIcon({ message });
  const text = useMessagePreviewText({ message });
  // Without a message this is false, so whatever text the hook gives then is drawn in the usual
  // colour.
  const isDeleted = message?.type === 'deleted';
  return (
    <Box style={styles.container}>
      {Icon && <Icon size={LINE_ICON_SIZE} stroke={isDeleted ? textTertiary : textSecondary} />}
      <Text
        numberOfLines={1}
        style={isDeleted ? styles.deleted : styles.subtitle}
        testID="channel-preview-message"
      >
        {text}
      </Text>
    </Box>
  );
}

/**
 * Both text styles end with the same theme slot, so a colour set there also replaces the fainter
 * one of deleted messages.
 */
const useStyles = createStyles(({ channelPreview: { messagePreview }, semantics }) => ({
  container: { ...shrinkingLine, ...messagePreview.container },
  deleted: { ...lineText, color: semantics.textTertiary, ...messagePreview.subtitle },
  subtitle: { ...lineText, color: semantics.textSecondary, ...messagePreview.subtitle },
}));
