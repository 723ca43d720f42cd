/*
 * Draws a channel member as a row with avatar, name, presence, roles and a mute sign. It comes in
 * two sizes, a small one for lists and a large one for the head of a sheet, and is a button just
 * when it is given onPress. The same facts go into the visible parts and into one spoken label, so
 * a new piece of information has to be added to both. The presence text comes from
 * useUserActivityStatus, which is exported for use outside the row.
 */
import { Pressable, Text, View } from 'react-native';
import type { ChatUser, Member } from '../../../clients/chat';
import { composeAccessibilityLabel } from '../../root/accessibility/a11yUtils';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { useChatContext } from '../../root/contexts/ChatContext';
import { getDateString } from '../../root/i18n/dates';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { useUserMuteActive } from '../../root/state-hooks/mutedUsers';
import { createStyles } from '../../theme/createStyles';
import { useTheme } from '../../theme/ThemeContext';
import { primitives } from '../../theme/tokens/primitives';
import { UserAvatar } from '../../ui/avatar/UserAvatar';
import { square } from '../../ui/shapes';
import { bodyText, finePrint, smallText, strongText } from '../../ui/textStyles';
import { directed, pressedRow, ROW_HEIGHT, row } from '../look';
import { type GetMemberRoles, useMemberRoles } from './roles';

export interface ChannelMemberItemProps {
  /**
   * Handed to useMemberRoles together with the member, to let the caller have a say in which roles
   * are shown.
   */
  getMemberRoles?: GetMemberRoles;
  member: Member;
  /**
   * Leaving it out makes the row plain text for a screen reader, with no button role and no
   * pressed style.
   */
  onPress?: (member: Member) => void;
  /** The large row heads a sheet. */
  size?: 'lg' | 'sm';
  testID?: string;
}

/** "Online", when the person was last seen, or "Offline". */
export function useUserActivityStatus(user?: ChatUser): string {
  const { t, tDateTimeParser } = useTranslationContext();
  // Being online wins over any last-seen date, so the date is looked at just for people who are
  // away or unknown.
  if (user?.online) return t('common.presence.online.label', 'Online');
  const lastSeen = getDateString({
    messageCreatedAt: user?.last_active,
    t,
    tDateTimeParser,
    timestampTranslationKey: 'timestamp.UserActivityStatus',
  });
  // Stands in when there is no date text at all, as for a missing user. An empty text isn't
  // replaced, which is why the row checks the status before drawing it.
  return lastSeen ?? t('common.presence.offline.label', 'Offline');
}

export function ChannelMemberItem({
  getMemberRoles,
  member,
  onPress,
  size = 'sm',
  testID,
}: ChannelMemberItemProps) {
  const { user } = member;
  const styles = useStyles();
  const { semantics } = useTheme().theme;
  const { t } = useTranslationContext();
  const { icons, RoleList } = useComponentsContext();
  const { client } = useChatContext();
  const status = useUserActivityStatus(user);
  const roles = useMemberRoles(member, getMemberRoles);
  const isMuted = useUserMuteActive(user);
  // Comes after all the hooks, since a member's user may be missing in one render and present in
  // the next. The hooks above therefore have to cope with an undefined user.
  if (!user) return null;

  const isLarge = size === 'lg';
  // The signed-in person is recognised by id and sees "You" in place of a name, both on screen and
  // in the label.
  const name = user.id === client.userId ? t('common.you.label', 'You') : (user.name ?? user.id);
  const muted = isMuted ? t('channelDetails.muted.accessibilityLabel', 'Muted') : undefined;
  // The row is read as a single element, so the label has to carry what the icons and badges show.
  // The order is name, roles, mute state, status: a muted person called Ana with one role "Owner"
  // who is online gives "Ana", "Owner", "Muted", "Online".
  const label = composeAccessibilityLabel(name, ...roles.map((role) => role.label), muted, status);
  const container = isLarge ? styles.largeContainer : styles.container;
  // Built once and used by both forms below, so that the plain row and the button can't drift
  // apart.
  const content = (
    <>
      <UserAvatar showOnlineIndicator={user.online} size={isLarge ? 'lg' : 'md'} user={user} />
      <View style={styles.texts}>
        <Text numberOfLines={1} style={isLarge ? styles.largeName : styles.name}>
          {name}
        </Text>
        {status ? (
          <Text numberOfLines={1} style={isLarge ? styles.largeStatus : styles.status}>
            {status}
          </Text>
        ) : null}
      </View>
      {(isMuted || roles.length > 0) && (
        <View style={styles.trailing}>
          {isMuted && (
            <View testID="channel-member-muted-indicator">
              <icons.Mute {...square(16)} fill={semantics.textTertiary} />
            </View>
          )}
          <RoleList roles={roles} />
        </View>
      )}
    </>
  );

  // The large row is marked as a heading because it names the person to whom the sheet's actions
  // apply. A small one gets no role.
  if (!onPress) {
    return (
      <View
        accessible
        aria-label={label}
        role={isLarge ? 'heading' : undefined}
        style={container}
        testID={testID}
      >
        {content}
      </View>
    );
  }
  return (
    <Pressable
      aria-label={label}
      onPress={() => onPress(member)}
      role="button"
      style={({ pressed }) => [container, pressed && styles.pressed]}
      testID={testID}
    >
      {content}
    </Pressable>
  );
}

/**
 * Both sizes are built from the same line, name and status, so a theme's memberItem styles reach
 * the two alike. The theme's name and status come after the text presets and override them. The
 * small row has a minimum height, while the large one is sized by its content and padding.
 */
const useStyles = createStyles((theme) => {
  const { memberItem } = theme.channelDetails;
  const line = { ...row, gap: primitives.spacingSm, paddingHorizontal: primitives.spacingSm };
  const name = { ...directed(), color: theme.semantics.textPrimary, ...memberItem.name };
  const status = { ...directed(), color: theme.semantics.textTertiary, ...memberItem.status };
  return {
    container: {
      ...line,
      minHeight: ROW_HEIGHT,
      paddingVertical: primitives.spacingXs,
      ...memberItem.container,
    },
    largeContainer: { ...line, paddingVertical: primitives.spacingSm, ...memberItem.container },
    pressed: pressedRow(theme),
    texts: { flex: 1 },
    name: { ...bodyText, ...name },
    largeName: { ...strongText, ...name },
    status: { ...finePrint, ...status },
    largeStatus: { ...smallText, ...status },
    trailing: { ...row, flexShrink: 0, gap: primitives.spacingXs },
  };
});
