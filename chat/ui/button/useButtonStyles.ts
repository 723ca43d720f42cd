import { useMemo } from 'react';
import { useTheme } from '../../theme/ThemeContext';
import type { Semantics } from '../../theme/tokens/lightSemantics';

const TOKEN_FAMILIES = {
  primary: 'buttonPrimary',
  secondary: 'buttonSecondary',
  destructive: 'buttonDestructive',
} as const;

export interface ButtonKind {
  /** The colour family. */
  variant: keyof typeof TOKEN_FAMILIES;
  /** Filled, with a border, or bare. */
  type: 'solid' | 'outline' | 'ghost';
}

export interface ButtonStyles {
  foregroundColor: string;
  backgroundColor?: string;
  borderColor?: string;
  disabledForegroundColor: string;
  disabledBackgroundColor?: string;
  disabledBorderColor?: string;
}

function colorsOf({ type, variant }: ButtonKind, semantics: Semantics): ButtonStyles {
  const family = TOKEN_FAMILIES[variant];
  const ghost = {
    foregroundColor: semantics[`${family}Text`],
    disabledForegroundColor: semantics.textDisabled,
  };
  switch (type) {
    case 'solid':
      return {
        ...ghost,
        foregroundColor: semantics[`${family}TextOnAccent`],
        backgroundColor: semantics[`${family}Bg`],
        disabledBackgroundColor: semantics.backgroundUtilityDisabled,
      };
    case 'outline':
      return {
        ...ghost,
        borderColor: semantics[`${family}Border`],
        disabledBorderColor: semantics.borderUtilityDisabled,
      };
    case 'ghost':
      return ghost;
  }
}

/** The colours of one kind of button in the current theme. */
export function useButtonStyles({ type, variant }: ButtonKind): ButtonStyles {
  const { semantics } = useTheme().theme;
  return useMemo(() => colorsOf({ type, variant }, semantics), [semantics, type, variant]);
}
