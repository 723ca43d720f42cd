import type { PressableStateCallbackType } from 'react-native';
import { primitives } from '../theme/tokens/primitives';

export const finePrint = {
  fontSize: primitives.typographyFontSizeXs,
  fontWeight: primitives.typographyFontWeightRegular,
  lineHeight: primitives.typographyLineHeightTight,
} as const;

export const strongFinePrint = { ...finePrint, fontWeight: primitives.typographyFontWeightSemiBold } as const;

export const row = { alignItems: 'center', flexDirection: 'row' } as const;

/** Where the remove control of a preview stands. */
export const topCorner = { end: 0, position: 'absolute', top: 0 } as const;

export const dimmedWhilePressed = ({ pressed }: PressableStateCallbackType) => ({
  opacity: pressed ? 0.8 : 1,
});
