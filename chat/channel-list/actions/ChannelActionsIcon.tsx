import { useTheme } from '../../theme/ThemeContext';
import type { Icons } from '../../ui/icons/defaultIcons';
import type { IconComponent, IconProps } from '../../ui/icons/IconProps';

export function ChannelActionsIcon({ Icon, ...props }: IconProps & { Icon: IconComponent }) {
  const { semantics } = useTheme().theme;
  return <Icon height={20} stroke={semantics.textSecondary} width={20} {...props} />;
}

/** @public The same, for an app's own items about a member. */
export const ChannelMemberActionsIcon = ChannelActionsIcon;

export const actionIcon =
  (Icon: IconComponent): IconComponent =>
  (props) => <ChannelActionsIcon Icon={Icon} {...props} />;

/** Takes its colour as a fill, for an app whose glyph is a solid shape. */
function MuteIcon({ fill, Icon, stroke, ...props }: IconProps & { Icon: IconComponent }) {
  const { textSecondary } = useTheme().theme.semantics;
  return <Icon fill={fill ?? stroke ?? textSecondary} height={20} width={20} {...props} />;
}

/** The icon of an item that mutes, or unmutes what `isMuted`. */
export const muteActionIcon = ({ Mute, Sound }: Icons, isMuted: boolean): IconComponent =>
  isMuted ? actionIcon(Sound) : (props) => <MuteIcon Icon={Mute} {...props} />;
