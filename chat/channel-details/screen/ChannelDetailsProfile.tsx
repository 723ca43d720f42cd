/*
 * Shows the head of the details screen: the avatar, the name with a mute icon when muted, and a
 * line on who is there. That line comes from an exported hook, which reads presence for a direct
 * chat and counts for a group. The component reads the channel from the details context, while the
 * hook takes it as an argument and so also works elsewhere.
 */
import { Text, View } from 'react-native';
import type { ChatChannel } from '../../../clients/chat';
import {
  useChannelMuteActive,
  useChannelOnlineMemberCount,
  useIsDirectChat,
} from '../../channel-list/actions/channelFacts';
import { useChannelPreviewDisplayName } from '../../channel-list/useChannelPreviewDisplayName';
import { composeAccessibilityLabel } from '../../root/accessibility/a11yUtils';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { createStyles } from '../../theme/createStyles';
import { useTheme } from '../../theme/ThemeContext';
import { primitives } from '../../theme/tokens/primitives';
import { ChannelAvatar } from '../../ui/avatar/ChannelAvatar';
import { useChannelMembersState, useDisplayedChannelMemberCount } from '../../ui/channel-state/channelState';
import { square } from '../../ui/shapes';
import { smallText, strongText } from '../../ui/textStyles';
import { directed, ICON_SIZE, row } from '../look';
import { useChannelDetailsContext } from '../state/ChannelDetailsContext';

/** How many are in a group and online; for a direct chat "Online" or the empty text. */
export function useChannelDetailsMemberStatusText(channel: ChatChannel): string {
  const { t } = useTranslationContext();
  const isDirectChat = useIsDirectChat(channel);
  // Members and counts may not be there yet; the fallbacks turn that into no members and zeros, so
  // the hook returns a text in any case.
  const members = useChannelMembersState(channel) ?? {};
  const memberCount = useDisplayedChannelMemberCount(channel) ?? 0;
  const onlineCount = useChannelOnlineMemberCount(channel) ?? 0;

  if (isDirectChat) {
    // Takes the first member whose user id is not the current user's. An entry without a user
    // matches too, as undefined differs from the id, and then counts as not online. With no match
    // the result is the empty text as well.
    const other = Object.values(members).find(({ user }) => user?.id !== channel.getClient().userId);
    return other?.user?.online ? t('common.presence.online.label', 'Online') : '';
  }
  // The number goes in twice: count picks the singular or plural form, memberCount fills the
  // placeholder. With the English defaults, 12 members of whom 3 are online give "12 members, 3
  // online", and 1 with 1 gives "1 member, 1 online".
  return t('channelDetails.presence.membersOnline.label', {
    count: memberCount,
    defaultValue_one: '{{memberCount}} member, {{onlineCount}} online',
    defaultValue_other: '{{memberCount}} members, {{onlineCount}} online',
    memberCount,
    onlineCount,
  });
}

export function ChannelDetailsProfile() {
  const styles = useStyles();
  const { semantics } = useTheme().theme;
  const { t } = useTranslationContext();
  const { icons } = useComponentsContext();
  const { channel } = useChannelDetailsContext();
  const name = useChannelPreviewDisplayName(channel);
  const status = useChannelDetailsMemberStatusText(channel);
  const isMuted = useChannelMuteActive(channel);
  // The mute icon carries no text, so this word is what tells a screen reader about it. Undefined
  // when the channel is not muted.
  const muted = isMuted ? t('channelDetails.muted.accessibilityLabel', 'Muted') : undefined;

  // The title row is marked accessible, which makes name and icon one element with one label, read
  // as a heading. The status line is left out when empty; the ternary matters, because with && the
  // empty string itself would become a child of the View, and React Native wants text inside a
  // Text.
  return (
    <View style={styles.container}>
      <ChannelAvatar channel={channel} showBorder={false} size="2xl" />
      <View style={styles.heading}>
        <View
          accessible
          aria-label={composeAccessibilityLabel(name, muted)}
          role="heading"
          style={styles.titleRow}
        >
          <Text numberOfLines={2} style={styles.title}>
            {name}
          </Text>
          {isMuted && (
            <View testID="channel-details-profile-muted-indicator">
              <icons.Mute {...square(ICON_SIZE)} fill={semantics.textTertiary} />
            </View>
          )}
        </View>
        {status ? <Text style={styles.subtitle}>{status}</Text> : null}
      </View>
    </View>
  );
}

/**
 * Theme values come last in each style that has them, so they override the defaults. The row takes
 * at most the full width and the title may shrink, which leaves room for the mute icon beside a
 * long name.
 */
const useStyles = createStyles(({ channelDetails: { profile }, semantics }) => ({
  container: {
    alignItems: 'center',
    gap: primitives.spacingMd,
    paddingBottom: primitives.spacing2xl,
    ...profile.container,
  },
  heading: { alignItems: 'center', gap: primitives.spacingXxs, width: '100%', ...profile.heading },
  titleRow: { ...row, gap: primitives.spacingXs, justifyContent: 'center', maxWidth: '100%' },
  title: {
    ...strongText,
    ...directed(),
    color: semantics.textPrimary,
    flexShrink: 1,
    fontSize: primitives.typographyFontSizeXl,
    lineHeight: primitives.typographyLineHeightRelaxed,
    textAlign: 'center',
    ...profile.title,
  },
  subtitle: {
    ...smallText,
    ...directed(),
    color: semantics.textSecondary,
    textAlign: 'center',
    ...profile.subtitle,
  },
}));
