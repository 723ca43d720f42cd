/*
 * Draws the top of the sheet: the chat's avatar, its title with a mark when it is muted, and a
 * second line about who is online. That line is "Online" or "Offline" for a direct chat, and the
 * counts of members and of those online for any other. Both come from hooks that take the channel.
 */
import { Text, View } from 'react-native';
import type { ChatChannel } from '../../../clients/chat';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { createStyles } from '../../theme/createStyles';
import { primitives } from '../../theme/tokens/primitives';
import { ChannelAvatar } from '../../ui/avatar/ChannelAvatar';
import { useDisplayedChannelMemberCount } from '../../ui/channel-state/channelState';
import { useChannelPreviewDisplayPresence } from '../../ui/channel-state/useChannelPreviewDisplayPresence';
import { smallText } from '../../ui/textStyles';
import { useChannelMuteActive, useChannelOnlineMemberCount, useIsDirectChat } from '../actions/channelFacts';
import { ChannelPreviewTitle } from '../row/ChannelPreviewTitle';
import { line } from '../row/look';
import { ChannelPreviewMutedStatus } from '../row/marks';

/**
 * Caps what is displayed: 9 stays "9", 10 becomes "9+".
 */
const shown = (count: number) => (count > 9 ? '9+' : String(count));

function usePresenceText(channel: ChatChannel) {
  const { t } = useTranslationContext();
  const isDirectChat = useIsDirectChat(channel);
  const isOnline = useChannelPreviewDisplayPresence(channel);
  // A count that is not known yet is shown as 0.
  const count = useDisplayedChannelMemberCount(channel) ?? 0;
  const onlineCount = useChannelOnlineMemberCount(channel) ?? 0;

  // The branch comes after all the hooks, whose order must not depend on the kind of chat.
  if (isDirectChat) {
    return isOnline
      ? t('common.presence.online.label', 'Online')
      : t('common.presence.offline.label', 'Offline');
  }
  // `count` stays uncapped because it picks the plural form, while the text shows `memberCount`.
  // With 12 members and 3 online the English line reads "9+ members, 3 online".
  return t('channelDetails.presence.membersOnline.label', {
    count,
    defaultValue_one: '{{memberCount}} member, {{onlineCount}} online',
    defaultValue_other: '{{memberCount}} members, {{onlineCount}} online',
    memberCount: shown(count),
    onlineCount: shown(onlineCount),
  });
}

export interface ChannelDetailsHeaderProps {
  channel: ChatChannel;
}

export function ChannelDetailsHeader({ channel }: ChannelDetailsHeaderProps) {
  const styles = useStyles();
  const isMuted = useChannelMuteActive(channel);
  const presence = usePresenceText(channel);
  return (
    <View style={styles.container}>
      <ChannelAvatar channel={channel} size="xl" />
      <View style={styles.metaContainer}>
        <View style={styles.titleRow}>
          <ChannelPreviewTitle channel={channel} />
          {isMuted && <ChannelPreviewMutedStatus />}
        </View>
        <Text style={styles.metaText}>{presence}</Text>
      </View>
    </View>
  );
}

/**
 * `line` comes first in `container`, so the gap and padding here, and then the theme's, override
 * it.
 */
const useStyles = createStyles(({ channelDetailsMenu: { header }, semantics }) => ({
  container: { ...line, gap: primitives.spacingSm, padding: primitives.spacingSm, ...header.container },
  metaContainer: { flex: 1, gap: primitives.spacingXxs, ...header.metaContainer },
  metaText: { ...smallText, alignSelf: 'flex-start', color: semantics.textTertiary, ...header.metaText },
  titleRow: line,
}));
