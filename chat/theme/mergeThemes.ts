import { deepMerge } from '../../common';
import { type ChatTheme, defaultTheme, type ThemeStyle } from './defaultTheme';
import { resolveTokensTopologically } from './resolveTokensTopologically';
import { darkSemantics } from './tokens/darkSemantics';
import { lightSemantics, type Semantics } from './tokens/lightSemantics';

/** Takes the colours that it does not name from the system's scheme. */
export type BaseTheme = Omit<ChatTheme, 'semantics'> & { semantics?: Partial<Semantics> };

export interface MergeThemesOptions {
  /** "dark" picks the dark colours, anything else the light ones. */
  scheme?: string | null;
  /** Applied last: a colour named here is final, and the tokens that refer to it keep their own. */
  style?: ThemeStyle | null;
  /** Takes the place of the default theme: a colour named here reaches every token that refers to it. */
  theme?: BaseTheme;
}

/** Copies some 700 slots and resolves every colour, so callers memoise it. */
export function mergeThemes({ scheme, style, theme }: MergeThemesOptions): ChatTheme {
  const base = theme && Object.keys(theme).length > 0 ? theme : defaultTheme;
  const schemeColors = scheme === 'dark' ? darkSemantics : lightSemantics;
  const semantics = resolveTokensTopologically({ ...schemeColors, ...theme?.semantics });
  return deepMerge({ ...base, semantics }, style);
}
