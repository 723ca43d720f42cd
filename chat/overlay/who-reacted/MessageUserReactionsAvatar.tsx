import { useTheme } from '../../theme/ThemeContext';
import { REACTION_INITIALS_COLOR } from '../../theme/tokens/fixedColors';
import { foundations } from '../../theme/tokens/foundations';
import type { AvatarSize } from '../../ui/avatar/sizes';
import { Initials, UserAvatar } from '../../ui/avatar/UserAvatar';

/** One person's reaction, as the sheet of who reacted lists it. */
export interface ReactionRow {
  /** The person's id. */
  id: string;
  image?: string;
  name?: string;
  type: string;
}

export interface MessageUserReactionsAvatarProps {
  reaction: ReactionRow;
  size?: AvatarSize;
}

export function MessageUserReactionsAvatar({ reaction, size = 'lg' }: MessageUserReactionsAvatarProps) {
  const { avatarTextDefault } = useTheme().theme.semantics;
  // Nobody could read it on a dark ground, nor perhaps on an app's own.
  const isOnLight = avatarTextDefault === foundations.colors.blue900;
  const color = isOnLight ? REACTION_INITIALS_COLOR : avatarTextDefault;
  const placeholder = <Initials color={color} name={reaction.name} size={size} />;
  return <UserAvatar placeholder={placeholder} size={size} user={reaction} />;
}
