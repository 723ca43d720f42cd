import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { createStyles } from '../../theme/createStyles';
import { useTheme } from '../../theme/ThemeContext';
import { BadgeCount } from '../badges/BadgeCount';
import { OnlineIndicator } from '../badges/OnlineIndicator';
import { Avatar } from './Avatar';
import { avatarSizes, iconSizes, indicatorSizes } from './sizes';
import { type AvatarUser, UserAvatar } from './UserAvatar';

const GROUP_SIZES = {
  '2xl': { badge: 'xl', member: 'xl', placeholder: 'lg' },
  xl: { badge: 'md', member: 'md', placeholder: 'md' },
  lg: { badge: 'sm', member: 'sm', placeholder: 'sm' },
} as const;

export type AvatarGroupSize = keyof typeof GROUP_SIZES;

const places = StyleSheet.create({
  bottom: { alignItems: 'center', bottom: 0, left: 0, position: 'absolute', right: 0 },
  bottomEnd: { bottom: 0, end: 0, position: 'absolute' },
  bottomStart: { bottom: 0, position: 'absolute', start: 0 },
  top: { alignSelf: 'center' },
  topEnd: { end: 0, position: 'absolute', top: 0 },
  topStart: { position: 'absolute', start: 0, top: 0 },
});

function getPlaces(count: number): (keyof typeof places)[] {
  if (count <= 2) return ['topStart', 'bottomEnd'];
  if (count === 3) return ['top', 'bottomStart', 'bottomEnd'];
  return count === 4 ? ['topStart', 'topEnd', 'bottomStart', 'bottomEnd'] : ['topStart', 'topEnd'];
}

function Nobody({ size }: { size: AvatarGroupSize }) {
  const styles = useStyles();
  const { semantics } = useTheme().theme;
  const { icons } = useComponentsContext();
  const { placeholder } = GROUP_SIZES[size];
  return (
    <Avatar
      backgroundColor={semantics.avatarBgPlaceholder}
      placeholder={
        <icons.PeopleIcon size={iconSizes[placeholder]} stroke={semantics.avatarTextPlaceholder} />
      }
      showBorder
      size={placeholder}
      style={styles.ring}
    />
  );
}

export interface AvatarGroupProps {
  items?: ReactNode[];
  size: AvatarGroupSize;
}

/** Fits up to four items into one square, or the first two and the count of the others. */
export function AvatarGroup({ items = [], size }: AvatarGroupProps) {
  const taken = getPlaces(items.length);
  const hidden = items.length - taken.length;
  return (
    <View style={avatarSizes[size]}>
      {taken.map((place, index) => (
        <View key={place} style={places[place]}>
          {items[index] ?? <Nobody size={size} />}
        </View>
      ))}
      {hidden > 0 && (
        <View style={places.bottom}>
          <BadgeCount count={`+${hidden}`} size={GROUP_SIZES[size].badge} />
        </View>
      )}
    </View>
  );
}

export interface UserAvatarGroupProps {
  showOnlineIndicator?: boolean;
  size: AvatarGroupSize;
  users: AvatarUser[];
}

export function UserAvatarGroup({ showOnlineIndicator = true, size, users }: UserAvatarGroupProps) {
  const styles = useStyles();
  const items = users.map((user) => (
    <UserAvatar key={user.id} showBorder size={GROUP_SIZES[size].member} style={styles.ring} user={user} />
  ));
  return (
    <View style={avatarSizes[size]} testID="user-avatar-group">
      <AvatarGroup items={items} size={size} />
      {showOnlineIndicator && (
        <View style={places.topEnd}>
          <OnlineIndicator online size={indicatorSizes[size]} />
        </View>
      )}
    </View>
  );
}

const useStyles = createStyles(({ semantics }) => ({
  ring: { borderColor: semantics.borderCoreInverse, borderWidth: 2 },
}));
