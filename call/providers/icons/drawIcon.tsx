import type { ComponentType } from 'react';
import { type ColorValue, StyleSheet } from 'react-native';
import Svg, { Path } from 'react-native-svg';
import { colors } from '../theme/colors';

export interface IconProps {
  color?: ColorValue;
  /** The side of the square that the picture is fitted into. */
  size?: number;
  width?: number;
  height?: number;
}

export type Icon = ComponentType<IconProps>;

interface Drawing {
  /** Path data of the filled shapes. A shape inside another is a hole. */
  solid?: string;
  /** Path data of the lines, which are 2 wide. */
  line?: string;
  viewBox?: string;
  /** For a caller that names none. */
  size?: number | '100%';
  rotate?: `${number}deg`;
  testID?: string;
}

const LINE = { fill: 'none', strokeLinecap: 'round', strokeLinejoin: 'round', strokeWidth: 2 } as const;

export function drawIcon({ line, rotate, solid, testID, viewBox = '0 0 24 24', ...drawing }: Drawing): Icon {
  const style = { ...styles.surface, ...(rotate && { transform: [{ rotate }] }) };
  // biome-ignore lint/correctness/noComponentHookFactories: called once for each icon, while its module loads
  return function Icon({ color = colors.iconPrimary, height, size, width }: IconProps) {
    const side = size ?? drawing.size ?? 24;
    return (
      <Svg height={height ?? side} style={style} testID={testID} viewBox={viewBox} width={width ?? side}>
        {solid && <Path d={solid} fill={color} fillRule="evenodd" />}
        {line && <Path {...LINE} d={line} stroke={color} />}
      </Svg>
    );
  };
}

const styles = StyleSheet.create({
  // In a browser a drawing would shrink to a smaller box, and lie under earlier siblings.
  surface: { flexShrink: 0, position: 'relative' },
});
