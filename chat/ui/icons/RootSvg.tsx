import { StyleSheet } from 'react-native';
import Svg, { Path, type PathProps } from 'react-native-svg';
import { iconColors } from '../../theme/tokens/iconColors';
import type { IconProps } from './IconProps';

/** The surface that every icon is drawn on. */
export function RootSvg({
  size = 24,
  height = size,
  width = size,
  pathFill: _,
  style,
  ...surface
}: IconProps) {
  return (
    <Svg viewBox="0 0 24 24" {...surface} height={height} style={[styles.surface, style]} width={width} />
  );
}

export type RootPathProps = PathProps & Pick<IconProps, 'pathFill'>;

/** A filled shape in an icon's colour. */
export function RootPath({ fill, pathFill, stroke, ...path }: RootPathProps) {
  return <Path {...path} fill={pathFill ?? fill ?? stroke ?? iconColors.unset} />;
}

const styles = StyleSheet.create({
  // As any view on a phone. In a browser a drawing would shrink beside a long text and lie under earlier siblings.
  surface: { flexShrink: 0, position: 'relative' },
});
