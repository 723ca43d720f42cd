/*
 * Draws one person as a picture, or as initials or an icon when there is no picture, with an
 * optional presence dot on top. UserAvatar passes the user's data and a placeholder to Avatar, and
 * takes its measures from the tables in sizes, all looked up by the same size key. The dot is a
 * sibling of Avatar inside a frame of the avatar's size, so the caller's `style` reaches the
 * avatar and not the frame or the dot.
 */
import { memo } from 'react';
import { Text } from 'react-native';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { createStyles } from '../../theme/createStyles';
import { useTheme } from '../../theme/ThemeContext';
import { OnlineIndicator } from '../badges/OnlineIndicator';
import { Box } from '../box/Box';
import { Avatar, type AvatarProps } from './Avatar';
import { getInitialsFromName } from './getInitialsFromName';
import {
  type AvatarSize,
  avatarSizes,
  fontSizes,
  iconSizes,
  indicatorPositions,
  indicatorSizes,
  numberOfInitials,
} from './sizes';

export interface AvatarUser {
  id: string;
  image?: string | null;
  name?: string | null;
}

export interface UserAvatarProps extends Pick<AvatarProps, 'placeholder' | 'size' | 'style'> {
  /** By default on when the user has a picture. */
  showBorder?: boolean;
  /** Draws the dot of someone who is online. */
  showOnlineIndicator?: boolean;
  user?: AvatarUser | null;
}

interface InitialsProps extends Pick<AvatarUser, 'name'> {
  color?: string;
  size: AvatarSize;
}

/** What an avatar of this size shows of someone without a picture: their initials, or the people icon. */
export function Initials({ color, name, size }: InitialsProps) {
  const styles = useStyles();
  const { semantics } = useTheme().theme;
  const { icons } = useComponentsContext();
  // A missing name becomes an empty string. That, like a name of spaces alone, gives no initials
  // and leads to the icon. "Anna Berg" gives AB at "xl" but A at "sm".
  const initials = getInitialsFromName(name ?? '', numberOfInitials[size]);
  if (!initials) return <icons.PeopleIcon size={iconSizes[size]} stroke={semantics.avatarTextDefault} />;
  return (
    <Text allowFontScaling={false} style={[styles.initials, fontSizes[size], color && { color }]}>
      {initials}
    </Text>
  );
}

/**
 * `user` and `size` must stay ahead of `placeholder` and `showBorder` in the pattern: defaults are
 * evaluated in order, and these two read them.
 */
export const UserAvatar = memo(function UserAvatar({
  user,
  size,
  placeholder = <Initials name={user?.name} size={size} />,
  showBorder = !!user?.image,
  showOnlineIndicator,
  style,
}: UserAvatarProps) {
  const styles = useStyles();
  return (
    <Box style={[styles.frame, avatarSizes[size]]} testID="user-avatar">
      <Avatar
        imageUrl={user?.image}
        name={user?.name || user?.id}
        placeholder={placeholder}
        showBorder={showBorder}
        size={size}
        style={style}
      />
      {showOnlineIndicator && (
        <Box style={[styles.dot, indicatorPositions[size]]}>
          <OnlineIndicator online size={indicatorSizes[size]} />
        </Box>
      )}
    </Box>
  );
});

/**
 * The dot is absolute and is measured from the frame, so the frame must keep the avatar's exact
 * size for the offsets to fit.
 */
const useStyles = createStyles(({ semantics }) => ({
  frame: { position: 'relative' },
  dot: { position: 'absolute' },
  initials: { color: semantics.avatarTextDefault, userSelect: 'none' },
}));
