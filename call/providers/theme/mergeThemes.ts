import { deepMerge } from '../../../common';
import { type CallTheme, type CallThemeStyle, defaultTheme } from './defaultTheme';

export interface MergeThemesOptions {
  /** Laid over the base, key by key. */
  style?: CallThemeStyle;
  /** Takes the place of the default theme as the base. */
  theme?: CallTheme;
}

/** A new theme that shares no record and no list with its base. */
export function mergeThemes({ style, theme }: MergeThemesOptions): CallTheme {
  return deepMerge(theme && Object.keys(theme).length > 0 ? theme : defaultTheme, style);
}
