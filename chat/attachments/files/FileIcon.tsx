/*
 * Turns a MIME type into an icon name, takes that icon from the components context and gives it a
 * size and the theme's props.
 */
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { useTheme } from '../../theme/ThemeContext';
import { getFileIconName } from './getFileIconName';

const SIZES = { lg: { height: 48, width: 40 }, md: { height: 40, width: 32 }, sm: { height: 24, width: 19 } };

export type FileIconSize = keyof typeof SIZES;

export interface FileIconProps {
  mimeType?: string;
  size?: FileIconSize;
}

export function FileIcon({ mimeType, size = 'md' }: FileIconProps) {
  const { icon } = useTheme().theme.messageItemView.file;
  const Icon = useComponentsContext().icons[getFileIconName(mimeType)];
  // A name outside SIZES falls back to lg, while a null size sends no measurements at all. The
  // theme's props come last and can override both sides.
  return <Icon {...(size && (SIZES[size] ?? SIZES.lg))} {...icon} />;
}

FileIcon.displayName = 'FileIcon{messageItemView{file{icon}}}';
