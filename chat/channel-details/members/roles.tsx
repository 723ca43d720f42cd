/*
 * Works out which roles a member holds in the current channel and draws them as a line of pills.
 * The hook collects the default labels and lets a callback replace them, and its result is what
 * the list component expects. The list takes the pill component from the components context, so a
 * replacement there is used too. The key of a role serves both as its React key and as the choice
 * between the owner's colours and the common ones.
 */
import { type StyleProp, Text, type TextStyle, View, type ViewStyle } from 'react-native';
import type { ChatChannel, Member } from '../../../clients/chat';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import type { Translator } from '../../root/i18n/translator';
import { createStyles } from '../../theme/createStyles';
import { primitives } from '../../theme/tokens/primitives';
import { finePrint } from '../../ui/textStyles';
import { row } from '../look';
import { useChannelDetailsContext } from '../state/ChannelDetailsContext';

export interface MemberRoleLabel {
  /** Unique among the roles of one member. */
  key: string;
  label: string;
}

/**
 * Receives the labels already worked out, so it can extend, filter or reorder them. Its answer is
 * taken whole and not merged with the defaults.
 */
export type GetMemberRoles = (options: {
  channel: ChatChannel;
  defaultRoleLabels: MemberRoleLabel[];
  member: Member;
  t: Translator;
}) => MemberRoleLabel[] | null | undefined;

export interface RoleItemProps {
  role: MemberRoleLabel;
  textStyle?: StyleProp<TextStyle>;
  viewStyle?: StyleProp<ViewStyle>;
}

export interface RoleListProps {
  roles: MemberRoleLabel[];
}

export function useMemberRoles(member: Member, getMemberRoles?: GetMemberRoles): MemberRoleLabel[] {
  const { t } = useTranslationContext();
  const { channel } = useChannelDetailsContext();
  const { channel_role, user } = member;
  const defaultRoleLabels: MemberRoleLabel[] = [];
  // The check for an id keeps a member without a user from matching a channel without a known
  // creator, as undefined would equal undefined. The three checks are independent: a creator who
  // is also an admin and a channel moderator gets owner, admin, moderator, in this order.
  if (user?.id && user.id === channel.data?.created_by?.id)
    defaultRoleLabels.push({ key: 'owner', label: t('channelDetails.memberRoles.owner.label', 'Owner') });
  // This role sits on the user, while the moderator role below is read from the membership in the
  // channel.
  if (user?.role === 'admin')
    defaultRoleLabels.push({ key: 'admin', label: t('channelDetails.memberRoles.admin.label', 'Admin') });
  if (channel_role === 'channel_moderator')
    defaultRoleLabels.push({
      key: 'moderator',
      label: t('channelDetails.memberRoles.moderator.label', 'Moderator'),
    });
  // Null or undefined from the callback means no roles at all, not a return to the defaults.
  return getMemberRoles
    ? (getMemberRoles({ channel, defaultRoleLabels, member, t }) ?? [])
    : defaultRoleLabels;
}

export function RoleItem({ role, textStyle, viewStyle }: RoleItemProps) {
  const styles = useStyles();
  // Decided by the key and not by the label, so a translated or custom label keeps the owner's
  // colours as long as its key is 'owner'.
  const isOwner = role.key === 'owner';
  return (
    <View style={[isOwner ? styles.ownerPill : styles.pill, viewStyle]}>
      <Text numberOfLines={1} style={[isOwner ? styles.ownerText : styles.text, textStyle]}>
        {role.label}
      </Text>
    </View>
  );
}

export function RoleList({ roles }: RoleListProps) {
  const styles = useStyles();
  const { RoleItem: Item } = useComponentsContext();
  // Without roles not even the empty container is drawn, so it takes no room in its row.
  if (roles.length === 0) return null;
  return (
    <View style={styles.list}>
      {roles.map((role) => (
        <Item key={role.key} role={role} />
      ))}
    </View>
  );
}

const useStyles = createStyles(({ channelDetails: { roleItem, roleList }, semantics }) => {
  // The theme's container style is spread last, so a background set there covers the owner's pill
  // and the common one alike.
  const pill = (backgroundColor: string) => ({
    backgroundColor,
    borderRadius: 14,
    flexShrink: 0,
    paddingHorizontal: primitives.spacingXs,
    paddingVertical: primitives.spacingXxs,
    ...roleItem.container,
  });
  const text = (color: string) => ({
    ...finePrint,
    color,
    fontWeight: primitives.typographyFontWeightMedium,
    ...roleItem.text,
  });
  // A colour of the role theme goes first, and the general semantic colour steps in when that one
  // is unset.
  return {
    list: { ...row, flexShrink: 0, gap: primitives.spacingXxs, ...roleList.container },
    ownerPill: pill(roleItem.ownerBackgroundColor || semantics.brand150),
    ownerText: text(roleItem.ownerColor || semantics.brand900),
    pill: pill(roleItem.roleBackgroundColor || semantics.backgroundCoreSurfaceStrong),
    text: text(roleItem.roleColor || semantics.textPrimary),
  };
});
