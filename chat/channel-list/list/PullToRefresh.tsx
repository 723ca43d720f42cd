/*
 * Gives the platform's refresh control the theme's accent colour, through `colors` on Android and
 * `tintColor` on iOS; props that are passed in win over both.
 */
import { RefreshControl, type RefreshControlProps } from 'react-native';
import { useTheme } from '../../theme/ThemeContext';

export function PullToRefresh(props: RefreshControlProps) {
  const { accentPrimary } = useTheme().theme.semantics;
  return <RefreshControl colors={[accentPrimary]} tintColor={accentPrimary} {...props} />;
}
