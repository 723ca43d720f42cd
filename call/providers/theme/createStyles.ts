import { StyleSheet } from 'react-native';
import { oncePerTheme } from '../../../common';
import type { CallTheme } from './defaultTheme';
import { useTheme } from './ThemeContext';

/** Makes the hook that gives a view its styles, which are built once for each theme. */
export function createStyles<Styles extends StyleSheet.NamedStyles<Styles>>(
  build: (theme: CallTheme) => Styles & StyleSheet.NamedStyles<Record<string, unknown>>,
) {
  return oncePerTheme(useTheme, (theme): Styles => StyleSheet.create(build(theme)));
}
