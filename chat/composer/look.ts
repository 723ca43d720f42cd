/*
 * Style pieces that parts of the composer share: plain objects to spread, and functions where the
 * look depends on a press or on the theme.
 */
import type { PressableStateCallbackType } from 'react-native';
import type { ChatTheme } from '../theme/defaultTheme';
import { shadowOf } from '../theme/shadowOf';
import { primitives } from '../theme/tokens/primitives';
import { centred, square } from '../ui/shapes';

export const row = { alignItems: 'center', flexDirection: 'row' } as const;

/** Where the remove control of a preview stands. */
export const topCorner = { end: 0, position: 'absolute', top: 0 } as const;

/**
 * Fits the style prop of a Pressable, which calls it again when the press state changes.
 */
export const dimmedWhilePressed = ({ pressed }: PressableStateCallbackType) => ({
  opacity: pressed ? 0.8 : 1,
});

/** Lifts the parts of a composer that floats over the list. */
export const floatingShadow = shadowOf(primitives.lightElevation3);

/**
 * The height is a minimum, so a row can still grow with large text.
 */
export const suggestionRow = {
  ...row,
  gap: primitives.spacingXs,
  minHeight: 44,
  paddingHorizontal: primitives.spacingSm,
} as const;

/**
 * Clips its content to the square; the border colour follows the theme passed in.
 */
export const thumbnailBox = (side: number, semantics: ChatTheme['semantics']) =>
  ({
    ...centred,
    ...square(side),
    borderColor: semantics.borderCoreOpacitySubtle,
    borderWidth: 1,
    overflow: 'hidden',
  }) as const;
