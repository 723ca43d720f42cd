import { useTheme } from '../../theme/ThemeContext';
import type { IconComponent, IconProps } from '../../ui/icons/IconProps';

export function ChannelActionsIcon({ Icon, ...props }: IconProps & { Icon: IconComponent }) {
  const { semantics } = useTheme().theme;
  return <Icon height={20} stroke={semantics.textSecondary} width={20} {...props} />;
}

export const ChannelMemberActionsIcon = ChannelActionsIcon;

export const actionIcon =
  (Icon: IconComponent): IconComponent =>
  (props) => <ChannelActionsIcon Icon={Icon} {...props} />;
