/*
 * Holds the style pieces shared by the captions of the list. Each is a function of the theme's
 * semantic colours, to be spread into a component's own styles before the theme's overrides.
 */
import type { ChatTheme } from '../../theme/defaultTheme';
import { primitives } from '../../theme/tokens/primitives';
import { strongFinePrint } from '../../ui/textStyles';

type Semantics = ChatTheme['semantics'];

/** The small text in which the list itself speaks, between and above the messages. */
export const captionText = (semantics: Semantics) => ({
  ...strongFinePrint,
  color: semantics.chatTextSystem,
});

export const captionBox = (semantics: Semantics) =>
  ({
    alignItems: 'center',
    backgroundColor: semantics.backgroundCoreSurfaceSubtle,
    justifyContent: 'center',
    paddingHorizontal: primitives.spacingSm,
    paddingVertical: primitives.spacingXs,
  }) as const;

/**
 * The vertical padding must follow the spread of the box, whose larger value it replaces.
 */
export const datePill = (semantics: Semantics) =>
  ({
    ...captionBox(semantics),
    alignSelf: 'center',
    borderRadius: primitives.radiusMax,
    paddingVertical: primitives.spacingXxs,
  }) as const;
