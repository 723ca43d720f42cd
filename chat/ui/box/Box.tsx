import type { ComponentType } from 'react';
import { View } from 'react-native';
import type { BoxProps } from './types';

/**
 * A view that only lays out and paints, for what a list draws hundreds of times. To hold children that are
 * placed absolutely it needs `position: 'relative'` in its style.
 */
export const Box = View as ComponentType<BoxProps>;
