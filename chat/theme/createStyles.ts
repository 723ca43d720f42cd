import { StyleSheet } from 'react-native';
import { oncePerTheme } from '../../common';
import type { ChatTheme } from './defaultTheme';
import { useTheme } from './ThemeContext';

/**
 * Makes the hook that gives a component its styles. They are built once for each theme and shared by all
 * views under it, since hundreds of rows mount during a fling.
 */
export function createStyles<Styles extends StyleSheet.NamedStyles<Styles>>(
  build: (theme: ChatTheme) => Styles & StyleSheet.NamedStyles<Record<string, unknown>>,
) {
  return oncePerTheme(useTheme, (theme): Styles => StyleSheet.create(build(theme)));
}
