import { Appearance } from 'react-native';
import type { DeepPartial } from '../../common';
import { sections } from './sections/sections';
import { darkSemantics } from './tokens/darkSemantics';
import { lightSemantics, type Semantics } from './tokens/lightSemantics';

export type ChatTheme = { semantics: Semantics } & typeof sections;

/** Overrides of any part of a theme. */
export type ThemeStyle = DeepPartial<ChatTheme>;

/** The base that `mergeThemes` copies. Its colours are unresolved: views read `useTheme` instead. */
export const defaultTheme: ChatTheme = {
  semantics: Appearance.getColorScheme() === 'light' ? lightSemantics : darkSemantics,
  ...sections,
};
