/*
 * Fills a title bar for a modal, with a close button at the start and an optional action at the
 * end.
 */
import type { ReactNode } from 'react';
import { given } from '../../root/contexts/withInputs';
import { useTheme } from '../../theme/ThemeContext';
import type { ButtonProps } from '../../ui/button/Button';
import { CloseButton } from '../../ui/button/CloseButton';
import { TitleBar } from './TitleBar';

export interface ModalHeaderProps {
  /** Laid over the close button's own properties. */
  additionalCloseButtonProps?: Partial<ButtonProps>;
  onClose: () => void;
  rightAction?: ReactNode;
  title: string;
}

/**
 * `onClose` is called without the press event. The additional properties follow it, so an
 * `onPress` among them replaces the closing altogether.
 */
export function ModalHeader({ additionalCloseButtonProps, onClose, rightAction, title }: ModalHeaderProps) {
  const { header, headerTitle } = useTheme().theme.channelDetails.modal;
  return (
    <TitleBar
      end={rightAction}
      start={<CloseButton onPress={() => onClose()} {...given(additionalCloseButtonProps)} />}
      style={header}
      title={title}
      titleStyle={headerTitle}
    />
  );
}
