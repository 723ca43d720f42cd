/*
 * Lays avatars out in a row, each pulled back over the one before it, and ends with a badge for
 * those beyond the limit. UserAvatarStack turns users into bordered avatars and hands them to
 * AvatarStack, which also takes ready-made nodes. Both default to the same avatar size, because
 * one draws the faces and the other sizes their boxes and the badge.
 */
import { Children, type ReactNode } from 'react';
import { View } from 'react-native';
import { createStyles } from '../../theme/createStyles';
import { BadgeCount, type BadgeCountProps } from '../badges/BadgeCount';
import { type AvatarSize, avatarSizes } from './sizes';
import { type AvatarUser, UserAvatar } from './UserAvatar';

/**
 * Matches the badge's height to the avatar's: 32 for "md", 24 for "sm". Other sizes give
 * undefined, so BadgeCount uses its own default.
 */
const BADGE_SIZES: Partial<Record<AvatarSize, BadgeCountProps['size']>> = { md: 'lg', sm: 'md' };

export interface AvatarStackProps {
  avatarSize?: AvatarSize;
  items?: ReactNode[];
  maxVisible?: number;
  /** The share of an avatar's width by which each covers the one before it. */
  overlap?: number;
}

/** Avatars in an overlapping row, followed by the count of those left out. */
export function AvatarStack({
  avatarSize = 'sm',
  items = [],
  maxVisible = 3,
  overlap = 0,
}: AvatarStackProps) {
  const styles = useStyles();
  const box = avatarSizes[avatarSize];
  // With an overlap of 0.4 and a width of 24 the margin is -9.6, so each box starts 14.4 after the
  // last.
  const overlapping = { marginStart: -overlap * box.width };
  // Zero or negative when everyone fits, and then no badge is drawn.
  const hidden = items.length - maxVisible;

  return (
    <View style={styles.row}>
      {Children.map(items.slice(0, maxVisible), (item, index) => (
        <View style={[box, index > 0 && overlapping]}>{item}</View>
      ))}
      {hidden > 0 && (
        <View style={overlapping}>
          <BadgeCount count={hidden} size={BADGE_SIZES[avatarSize]} />
        </View>
      )}
    </View>
  );
}

export interface UserAvatarStackProps extends Omit<AvatarStackProps, 'items'> {
  users: AvatarUser[];
}

export function UserAvatarStack({ avatarSize = 'sm', users, ...stack }: UserAvatarStackProps) {
  const styles = useStyles();
  const items = users.map((user) => (
    <UserAvatar key={user.id} showBorder size={avatarSize} style={styles.avatar} user={user} />
  ));
  return <AvatarStack {...stack} avatarSize={avatarSize} items={items} />;
}

/**
 * The theme's wrapper style is spread last, so it can replace the border set here.
 */
const useStyles = createStyles(({ avatarStack, semantics }) => ({
  avatar: { borderColor: semantics.borderCoreInverse, borderWidth: 2, ...avatarStack.userAvatarWrapper },
  row: { alignItems: 'flex-start', flexDirection: 'row' },
}));
