import type { AvatarSize } from '../../ui/avatar/sizes';
import { UserAvatar } from '../../ui/avatar/UserAvatar';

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
  return <UserAvatar size={size} user={reaction} />;
}
