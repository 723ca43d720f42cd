/*
 * Draws the channel's name on a single line of the row, cut off where the room ends.
 */
import { Text } from 'react-native';
import type { ChatChannel } from '../../../clients/chat';
import { createStyles } from '../../theme/createStyles';
import { strongText } from '../../ui/textStyles';
import { useChannelPreviewDisplayName } from '../useChannelPreviewDisplayName';

export interface ChannelPreviewTitleProps {
  channel: ChatChannel;
  /** Shown in place of the channel's display name. */
  title?: string;
}

export function ChannelPreviewTitle({ channel, title }: ChannelPreviewTitleProps) {
  const styles = useStyles();
  // Read even when `title` is given, since a hook can't be called conditionally. Only a missing
  // `title` falls back to this name; an empty one is shown as it is.
  const displayName = useChannelPreviewDisplayName(channel);
  return (
    <Text numberOfLines={1} style={styles.title} testID="channel-preview-title">
      {title ?? displayName}
    </Text>
  );
}

const useStyles = createStyles(({ channelPreview, semantics }) => ({
  title: { ...strongText, color: semantics.textPrimary, flexShrink: 1, ...channelPreview.title },
}));
