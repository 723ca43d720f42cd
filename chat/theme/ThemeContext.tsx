import { type PropsWithChildren, useMemo } from 'react';
import { useColorScheme } from 'react-native';
import { createScopedContext, useRequiredContext, withDocumentation } from '../root/contexts/scopedContext';
import { useAlike } from '../root/steadyInputs';
import type { ChatTheme } from './defaultTheme';
import { type MergeThemesOptions, mergeThemes } from './mergeThemes';

export const ThemeContext = createScopedContext<ChatTheme>('ThemeContext');

export interface ThemeProviderProps extends PropsWithChildren<Pick<MergeThemesOptions, 'style' | 'theme'>> {
  /** A finished theme, provided unchanged; `style` and `theme` are then ignored. */
  mergedStyle?: ChatTheme;
}

/** Provides the theme for the system's colour scheme. It inherits nothing from a provider above it. */
export function ThemeProvider({ children, mergedStyle, theme, ...props }: ThemeProviderProps) {
  const scheme = useColorScheme();
  const style = useAlike(props.style);
  const value = useMemo(
    () => mergedStyle ?? mergeThemes({ scheme, style, theme }),
    [mergedStyle, scheme, style, theme],
  );
  return <ThemeContext value={value}>{children}</ThemeContext>;
}

const NO_PROVIDER = withDocumentation(
  'The useThemeContext hook was called outside the ThemeContext Provider. Make sure you have configured OverlayProvider component correctly',
);

export function useTheme(): { theme: ChatTheme } {
  return { theme: useRequiredContext(ThemeContext, NO_PROVIDER) };
}
