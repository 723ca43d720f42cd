/*
 * Draws a person as a pressable row, with a large avatar and the name beside it, for pieces that
 * need rows as their content. The background changes while the row is held down, and without
 * `onPress` a press has no further effect.
 */
import { Pressable, Text } from 'react-native';
import { type AvatarUser, createStyles, primitives, UserAvatar } from '../chat';

/** Something to put into a piece that holds rows. */
export function PersonRow({ onPress, user }: { onPress?: () => void; user: AvatarUser }) {
  const styles = useStyles();
  return (
    <Pressable onPress={onPress} style={({ pressed }) => [styles.row, pressed && styles.pressed]}>
      <UserAvatar size="lg" user={user} />
      <Text style={styles.name}>{user.name}</Text>
    </Pressable>
  );
}

const useStyles = createStyles(({ semantics }) => ({
  name: { color: semantics.textPrimary, fontSize: primitives.typographyFontSizeMd },
  pressed: { backgroundColor: semantics.backgroundUtilityPressed },
  row: {
    alignItems: 'center',
    flexDirection: 'row',
    gap: primitives.spacingSm,
    padding: primitives.spacingMd,
  },
}));
