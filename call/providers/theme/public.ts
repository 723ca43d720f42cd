export { colorPalette, colors } from './colors';
export { type CallTheme, type CallThemeStyle, defaultTheme } from './defaultTheme';
export { mergeThemes } from './mergeThemes';
export {
  DravelTheme,
  DravelTheme as ThemeProvider,
  type DravelThemeProps,
  ThemeContext,
  useTheme,
} from './ThemeContext';
