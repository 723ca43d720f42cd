import { Image, type StyleProp, Text, type TextStyle, View } from 'react-native';
import { useCallStateHooks } from '../../providers/bindings/callStateHooks';
import { useConnectedUser } from '../../providers/bindings/contexts';
import { generateCallTitle } from '../../providers/names/names';
import { createStyles } from '../../providers/theme/createStyles';
import { useTheme } from '../../providers/theme/ThemeContext';
import { square } from '../shared/layout';

const AVATAR_SIZES: Record<number, 'lg' | 'md'> = { 1: 'lg', 2: 'md' };

export interface UserInfoProps {
  /** Shows the connected user too, if need be in place of the first of the others. */
  includeSelf?: boolean;
  /** Stands before the title's own style. */
  titleStyle?: StyleProp<TextStyle>;
  totalMembersToShow?: number;
}

/** The pictures and names of those at the other end of a ringing call. */
export function UserInfo({ includeSelf = false, titleStyle, totalMembersToShow = 3 }: UserInfoProps) {
  const { avatarSizes } = useTheme().theme.variants;
  const styles = useStyles();
  const users = useShownUsers(includeSelf, totalMembersToShow);
  const size = avatarSizes[AVATAR_SIZES[users.length] ?? 'sm'];
  const circle = { ...square(size), borderRadius: size / 2 };
  return (
    <View style={styles.container}>
      <View style={styles.avatars}>
        {users.map(({ id, image }) =>
          image ? <Image key={id} source={{ uri: image }} style={[styles.avatar, circle]} /> : null,
        )}
      </View>
      <Text style={[titleStyle, users.length > 1 ? styles.names : styles.name]}>
        {generateCallTitle(
          users.map(({ id, name }) => name ?? id),
          totalMembersToShow,
        )}
      </Text>
    </View>
  );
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
    container: { paddingHorizontal: 64, ...userInfo.container },
    avatars: {
      flexDirection: 'row',
      flexWrap: 'wrap',
      justifyContent: 'space-evenly',
      ...userInfo.avatarGroup,
    },
    avatar: { marginVertical: 4 },
    name: { ...title, ...typefaces.heading4, ...userInfo.name },
    names: { ...title, ...typefaces.heading5, ...userInfo.name },
  };
});
