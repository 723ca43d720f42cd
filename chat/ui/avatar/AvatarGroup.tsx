/*
 * Arranges several avatars in the square of a single one. The number of items picks a list of
 * seats, and each seat says both where an item stands and how far its initial must move to stay
 * visible under the items drawn after it. The user version turns users into faces with shifted
 * initials and hands them to the general version, which places them, fills free seats and counts
 * the rest. Both work out the seats for themselves, so they must start from the same number.
 */
import type { ReactNode } from 'react';
import { StyleSheet } from 'react-native';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { createStyles } from '../../theme/createStyles';
import { useTheme } from '../../theme/ThemeContext';
import { BadgeCount } from '../badges/BadgeCount';
import { OnlineIndicator } from '../badges/OnlineIndicator';
import { Box } from '../box/Box';
import { Avatar } from './Avatar';
import { avatarSizes, iconSizes, indicatorSizes } from './sizes';
import { type AvatarUser, Initials, UserAvatar } from './UserAvatar';

/**
 * Gives the sizes of the parts for each size of the whole group. The group's own size is also
 * looked up in avatarSizes and indicatorSizes, so a new key needs entries there too.
 */
const GROUP_SIZES = {
  '2xl': { badge: 'xl', initial: 'sm', member: 'xl', placeholder: 'lg' },
  xl: { badge: 'md', initial: 'xs', member: 'md', placeholder: 'md' },
  lg: { badge: 'sm', initial: 'xs', member: 'sm', placeholder: 'sm' },
} as const;

export type AvatarGroupSize = keyof typeof GROUP_SIZES;

/**
 * Narrows a plain string, so that callers can choose between a group and another form: 'lg'
 * passes, 'md' does not.
 */
export const isGroupSize = (size: string): size is AvatarGroupSize => size in GROUP_SIZES;

const frame = StyleSheet.create({ anchor: { position: 'relative' } });

/**
 * The place named top stays in the normal flow and is merely centred; the others are absolute and
 * lie over it without moving it. Start and end follow the reading direction.
 */
const places = StyleSheet.create({
  bottom: { alignItems: 'center', bottom: 0, left: 0, position: 'absolute', right: 0 },
  bottomEnd: { bottom: 0, end: 0, position: 'absolute' },
  bottomStart: { bottom: 0, position: 'absolute', start: 0 },
  top: { alignSelf: 'center' },
  topEnd: { end: 0, position: 'absolute', top: 0 },
  topStart: { position: 'absolute', start: 0, top: 0 },
});

/** Where an item stands, and the middle of what later items leave of it, as shares of the width they overlap by. */
type Seat = [place: keyof typeof places, towardsStart: number, upwards: number];

/**
 * Also serves groups of none or one, whose free seats are filled with an icon. The last seat has
 * no shift, as no later item covers it.
 */
const PAIR: Seat[] = [
  ['topStart', 0.15, 0.15],
  ['bottomEnd', 0, 0],
];
const TRIO: Seat[] = [
  ['top', 0, 0.35],
  ['bottomStart', 0.4, 0],
  ['bottomEnd', 0, 0],
];
/**
 * The first face is covered from the end side and from below, so its letter moves both ways. The
 * second moves up only, the third towards the start only.
 */
const QUARTET: Seat[] = [
  ['topStart', 0.32, 0.32],
  ['topEnd', 0, 0.35],
  ['bottomStart', 0.4, 0],
  ['bottomEnd', 0, 0],
];
/**
 * Has just two seats, because the lower part of the square goes to the count.
 */
const CROWD: Seat[] = [
  ['topStart', 0.4, 0.1],
  ['topEnd', 0, 0.1],
];

function getSeats(count: number) {
  if (count <= 2) return PAIR;
  if (count === 3) return TRIO;
  return count === 4 ? QUARTET : CROWD;
}

/**
 * Fills a seat that has no item. In a 2xl group it is lg and so differs from the xl members; in
 * the other groups both have the same size.
 */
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
  const taken = getSeats(items.length);
  // Five items take two seats and leave 3, shown as +3. One item gives -1 and none gives -2, so no
  // badge appears.
  const hidden = items.length - taken.length;
  return (
    <Box style={[frame.anchor, avatarSizes[size]]}>
      {taken.map(([place], index) => (
        <Box key={place} style={places[place]}>
          {items[index] ?? <Nobody size={size} />}
        </Box>
      ))}
      {hidden > 0 && (
        <Box style={places.bottom}>
          <BadgeCount count={`+${hidden}`} size={GROUP_SIZES[size].badge} />
        </Box>
      )}
    </Box>
  );
}

/** The faces cover up to half of each other, so each has one letter only, in the part of it that shows. */
function Face({ seat, size, user }: { seat?: Seat; size: AvatarGroupSize; user: AvatarUser }) {
  const styles = useStyles();
  const { initial, member } = GROUP_SIZES[size];
  // Two members side by side are wider than the group by this much. Members of 24 in a group of 40
  // would overlap by 8, and a share of 0.4 would then move the letter by 3.2.
  const overlap = 2 * avatarSizes[member].width - avatarSizes[size].width;
  // Users beyond the last seat have no seat and get zeros. Their faces are counted by AvatarGroup
  // but not drawn.
  const [, towardsStart = 0, upwards = 0] = seat ?? [];
  const placeholder = (
    <Box style={{ position: 'relative', start: -towardsStart * overlap, top: -upwards * overlap }}>
      <Initials name={user.name} size={initial} />
    </Box>
  );
  return <UserAvatar placeholder={placeholder} showBorder size={member} style={styles.ring} user={user} />;
}

export interface UserAvatarGroupProps {
  /**
   * On unless turned off. The dot is drawn as online without a look at the users, so the caller
   * decides whether it applies.
   */
  showOnlineIndicator?: boolean;
  size: AvatarGroupSize;
  users: AvatarUser[];
}

export function UserAvatarGroup({ showOnlineIndicator = true, size, users }: UserAvatarGroupProps) {
  // Matches the seats that AvatarGroup picks, because every user yields exactly one item.
  // Filtering users below this line would pair letters with the wrong places.
  const seats = getSeats(users.length);
  const items = users.map((user, index) => (
    <Face key={user.id} seat={seats[index]} size={size} user={user} />
  ));
  return (
    <Box style={[frame.anchor, avatarSizes[size]]} testID="user-avatar-group">
      <AvatarGroup items={items} size={size} />
      {showOnlineIndicator && (
        <Box style={places.topEnd}>
          <OnlineIndicator online size={indicatorSizes[size]} />
        </Box>
      )}
    </Box>
  );
}

/**
 * Separates overlapping avatars. Avatar applies it after its own border, so this width of 2
 * replaces the 1 that showBorder brings.
 */
const useStyles = createStyles(({ semantics }) => ({
  ring: { borderColor: semantics.borderCoreInverse, borderWidth: 2 },
}));
