/*
 * Provides a theme to the views below and reads it back. `DravelTheme` merges its inputs into one
 * value or passes a finished theme on, and `useTheme` throws where no provider stands above the
 * reader.
 */
import { createContext, type PropsWithChildren, useContext, useMemo } from 'react';
import type { CallTheme } from './defaultTheme';
import { type MergeThemesOptions, mergeThemes } from './mergeThemes';

/**
 * Compared by identity in `useTheme`, so an empty theme given by a provider is not taken for a
 * missing one.
 */
const NO_THEME = {} as CallTheme;

export const ThemeContext = createContext(NO_THEME);

export interface DravelThemeProps extends PropsWithChildren<MergeThemesOptions> {
  /** A finished theme, provided unchanged; `style` and `theme` are then ignored. */
  mergedStyle?: CallTheme;
}

export function DravelTheme({ children, mergedStyle, style, theme }: DravelThemeProps) {
  // Inputs are compared by identity: a style literal written inline makes a new theme at each
  // render and rerenders the readers.
  const value = useMemo(() => mergedStyle ?? mergeThemes({ style, theme }), [mergedStyle, style, theme]);
  return <ThemeContext value={value}>{children}</ThemeContext>;
}

export function useTheme(): { theme: CallTheme } {
  const theme = useContext(ThemeContext);
  if (theme === NO_THEME) {
    throw new Error(
      'The useThemeContext hook was called outside the ThemeContext Provider. Make sure you have configured OverlayProvider component correctly. In the call kit DravelVideo is the component that provides it',
    );
  }
  return { theme };
}
