import type { ComponentType } from 'react';
import type { ColorValue } from 'react-native';
import type { SvgProps } from 'react-native-svg';

export interface IconProps extends Omit<SvgProps, 'height' | 'width'> {
  height?: number;
  width?: number;
  /** Stands for `height` and for `width` wherever either is not given. */
  size?: number;
  /** The colour of the drawing, for callers that do not care whether it is made of lines or of filled shapes. */
  pathFill?: ColorValue;
}

export type IconComponent = ComponentType<IconProps>;
