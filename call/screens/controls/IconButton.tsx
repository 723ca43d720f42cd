import type { ColorValue } from 'react-native';
import { useI18n } from '../../providers/i18n/I18nContext';
import type { Icon } from '../../providers/icons/drawIcon';
import { IconWrapper } from '../../providers/icons/IconWrapper';
import { useTheme } from '../../providers/theme/ThemeContext';
import { CallControlsButton, type CallControlsButtonProps } from './CallControlsButton';

export interface ControlProps {
  /** Takes the place of the control's own action. */
  onPressHandler?: () => void;
}

interface IconButtonProps extends Omit<CallControlsButtonProps, 'accessibilityLabel' | 'children'> {
  Icon: Icon;
  iconColor?: ColorValue;
  iconSize?: number;
  /** The key of the spoken name. */
  name: string;
}

/** A control of the kit's own, which cannot do without a spoken name. */
export function IconButton({ Icon, iconColor, iconSize, name, ...button }: IconButtonProps) {
  const { colors } = useTheme().theme;
  const { t } = useI18n();
  return (
    <CallControlsButton {...button} accessibilityLabel={t(name)}>
      <IconWrapper>
        <Icon color={iconColor ?? colors.iconPrimary} size={iconSize} />
      </IconWrapper>
    </CallControlsButton>
  );
}
