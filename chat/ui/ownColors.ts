import type { ViewStyle } from 'react-native';

/**
 * A system's high contrast takes the colour of a box, but not of the icon in it: white would stand on white. And
 * what is nothing but a coloured box would be gone.
 */
export const ownColors = { forcedColorAdjust: 'none' } as object as ViewStyle;
