import { memo } from 'react';
import type { ChatChannel, Member } from '../../../clients/chat';
import { CompositeAccessibilityProbe } from '../../root/accessibility/CompositeAccessibilityProbe';
import { useA11yLabel } from '../../root/accessibility/useA11yLabel';
import { useChatContext } from '../../root/contexts/ChatContext';
import {
  useChannelImage,
  useChannelMembersState,
  useChannelName,
  useDepartedUser,
  useDisplayedChannelMemberCount,
} from '../channel-state/channelState';
import { useChannelPreviewDisplayPresence } from '../channel-state/useChannelPreviewDisplayPresence';
import { Avatar } from './Avatar';
import { isGroupSize, UserAvatarGroup } from './AvatarGroup';
import type { AvatarSize } from './sizes';
import { UserAvatar } from './UserAvatar';

export interface ChannelAvatarProps {
  channel: ChatChannel;
  /** Shows `previewUri` in place of the channel's picture, even when there is none. */
  isPreview?: boolean;
  previewUri?: string | null;
  showBorder?: boolean;
  /** By default on while the other member of a two-member channel is online. */
  showOnlineIndicator?: boolean;
  /** Below "lg" there is no room for a group, which then shows its first other member. */
  size?: AvatarSize;
}

const pickFace = ({ user }: Member) => ({
  id: user?.id,
  image: user?.image,
  isGone: Boolean(user?.deactivated_at),
  name: user?.name,
});

function useChannelFaces(channel: ChatChannel) {
  const { client } = useChatContext();
  const name = useChannelName(channel);
  const shownCount = useDisplayedChannelMemberCount(channel);
  const members = Object.values(useChannelMembersState(channel, pickFace) ?? {});
  const unnamedKind = members.length > 2 ? 'unnamedGroup' : 'direct';
  const kind = name ? 'group' : unnamedKind;
  // A direct chat stays that with somebody who was removed, and keeps their face as it keeps their name.
  const users = members.flatMap(({ user }) =>
    user && (kind === 'direct' || !user.deactivated_at) ? user : [],
  );
  const departed = useDepartedUser(channel);
  const others = departed ? [departed] : users.filter(({ id }) => id !== client.userId);

  const label = useA11yLabel(`avatar.channel.${kind}.accessibilityLabel`, {
    count: shownCount || members.length,
    name: name || others[0]?.name || others[0]?.id || '',
  });
  return { label, name: name ?? channel.cid, others, users };
}

/** The channel's own picture, else the other member of a direct chat, else the members as a group. */
export const ChannelAvatar = memo(function ChannelAvatar({
  channel,
  isPreview,
  previewUri,
  showBorder = true,
  showOnlineIndicator,
  size = 'xl',
}: ChannelAvatarProps) {
  const { label, name, others, users } = useChannelFaces(channel);
  const image = useChannelImage(channel);
  const isOnline = useChannelPreviewDisplayPresence(channel);
  const imageUrl = isPreview ? previewUri : image;
  const showsDot = showOnlineIndicator ?? isOnline;

  const draw = () => {
    if (imageUrl) return <Avatar imageUrl={imageUrl} name={name} showBorder={showBorder} size={size} />;
    if (others.length > 1 && isGroupSize(size))
      return <UserAvatarGroup showOnlineIndicator={showsDot} size={size} users={users} />;
    return <UserAvatar showBorder={showBorder} showOnlineIndicator={showsDot} size={size} user={others[0]} />;
  };

  return <CompositeAccessibilityProbe label={label}>{draw()}</CompositeAccessibilityProbe>;
});
