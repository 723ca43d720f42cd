import { StyleSheet } from 'react-native';
import type { ChatTheme } from './defaultTheme';
import { useTheme } from './ThemeContext';

/**
 * Makes the hook that gives a component its styles. They are built once for each theme and shared by all
 * views under it, since hundreds of rows mount during a fling.
 */
export function createStyles<Styles extends StyleSheet.NamedStyles<Styles>>(
  build: (theme: ChatTheme) => Styles & StyleSheet.NamedStyles<Record<string, unknown>>,
) {
  const built = new WeakMap<ChatTheme, Styles>();
  // biome-ignore lint/correctness/noComponentHookFactories: called once, while a module loads
  return function useStyles(): Styles {
    const { theme } = useTheme();
    let styles = built.get(theme);
    if (!styles) {
      styles = StyleSheet.create(build(theme));
      built.set(theme, styles);
    }
    return styles;
  };
}
