import { Image, type StyleProp, Text, type TextStyle, useWindowDimensions, View } from 'react-native';
import { useCallStateHooks } from '../../providers/bindings/callStateHooks';
import { useConnectedUser } from '../../providers/bindings/contexts';
import { generateCallTitle } from '../../providers/names/names';
import { createStyles } from '../../providers/theme/createStyles';
import { useTheme } from '../../providers/theme/ThemeContext';
import { square } from '../shared/layout';

const AVATAR_SIZES: Record<number, 'lg' | 'md'> = { 1: 'lg', 2: 'md' };
const AVATAR_GAP = 4;
const SIDE_PADDING = 64;
/** What the names, and the line under them, take of the room. */
const TEXTS_HEIGHT = 130;
/** Less wide is only the room of a page that somebody has zoomed. */
const NARROW = 300;

export interface UserInfoProps {
  /** Shows the connected user too, if need be in place of the first of the others. */
  includeSelf?: boolean;
  /** Whether it has one side of the window to itself, and not the upper half. */
  landscape?: boolean;
  /** Stands before the title's own style. */
  titleStyle?: StyleProp<TextStyle>;
  totalMembersToShow?: number;
}

/** The pictures and names of those at the other end of a ringing call. */
export function UserInfo({
  includeSelf = false,
  landscape = false,
  titleStyle,
  totalMembersToShow = 3,
}: UserInfoProps) {
  const styles = useStyles();
  const users = useShownUsers(includeSelf, totalMembersToShow);
  const { isNarrow, size } = useLooks(users.length, landscape);
  const circle = { ...square(size), borderRadius: size / 2 };
  return (
    <View style={[styles.container, isNarrow && styles.narrow]}>
      <View style={styles.avatars}>
        {users.map(({ id, image }) =>
          image ? <Image key={id} source={{ uri: image }} style={[styles.avatar, circle]} /> : null,
        )}
      </View>
      <Text style={[titleStyle, users.length > 1 || isNarrow ? styles.names : styles.name]}>
        {generateCallTitle(
          users.map(({ id, name }) => name ?? id),
          totalMembersToShow,
        )}
      </Text>
    </View>
  );
}

/** In a small window the photos give way, and not the names or the buttons. */
function useLooks(count: number, landscape: boolean) {
  const { avatarSizes } = useTheme().theme.variants;
  const { height, width } = useWindowDimensions();
  const room = landscape ? { height, width: width / 2 } : { height: height / 2, width };
  const isNarrow = room.width < NARROW;
  const wanted = avatarSizes[AVATAR_SIZES[count] ?? 'sm'];
  const rows = Math.ceil((count * wanted) / (room.width - 2 * (isNarrow ? 0 : SIDE_PADDING)));
  const fitting = (room.height - TEXTS_HEIGHT) / rows - 2 * AVATAR_GAP;
  return { isNarrow, size: Math.max(0, Math.min(wanted, fitting)) };
}

function useShownUsers(includeSelf: boolean, most: number) {
  const { useCallMembers } = useCallStateHooks();
  const members = useCallMembers();
  const ownId = useConnectedUser()?.id;
  const self = members.find((member) => member.user_id === ownId);
  const shown = members.filter((member) => includeSelf || member !== self).slice(0, most);
  if (includeSelf && self && !shown.includes(self)) shown[0] = self;
  return shown.map((member) => member.user);
}

const useStyles = createStyles(({ colors, typefaces, userInfo }) => {
  const title = { color: colors.textPrimary, marginTop: 16, textAlign: 'center' } as const;
  return {
    container: { paddingHorizontal: SIDE_PADDING, ...userInfo.container },
    narrow: { paddingHorizontal: 0 },
    avatars: {
      flexDirection: 'row',
      flexWrap: 'wrap',
      justifyContent: 'space-evenly',
      ...userInfo.avatarGroup,
    },
    avatar: { marginVertical: AVATAR_GAP },
    name: { ...title, ...typefaces.heading4, ...userInfo.name },
    names: { ...title, ...typefaces.heading5, ...userInfo.name },
  };
});
