import type { ReactNode } from 'react';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { useTheme } from '../../theme/ThemeContext';
import { Button, type ButtonProps } from '../../ui/button/Button';
import { TitleBar } from './TitleBar';

export interface ModalHeaderProps {
  /** Laid over the close button's own properties. */
  additionalCloseButtonProps?: Partial<ButtonProps>;
  onClose: () => void;
  rightAction?: ReactNode;
  title: string;
}

export function CloseButton(props: Partial<ButtonProps>) {
  const { icons } = useComponentsContext();
  return (
    <Button
      accessibilityLabelKey="common.close.accessibilityLabel"
      iconOnly
      LeadingIcon={icons.Cross}
      size="md"
      type="outline"
      variant="secondary"
      {...props}
    />
  );
}

export function ModalHeader({ additionalCloseButtonProps, onClose, rightAction, title }: ModalHeaderProps) {
  const { header, headerTitle } = useTheme().theme.channelDetails.modal;
  return (
    <TitleBar
      end={rightAction}
      start={<CloseButton onPress={() => onClose()} {...additionalCloseButtonProps} />}
      style={header}
      title={title}
      titleStyle={headerTitle}
    />
  );
}
