import type { ColorValue } from 'react-native';
import { Path } from 'react-native-svg';
import { components } from '../../theme/tokens/components';
import { iconColors } from '../../theme/tokens/iconColors';
import { LINE } from './drawIcon';
import type { IconProps } from './IconProps';
import { RootSvg } from './RootSvg';
import { GRID, RING } from './shapes';

export interface LoadingProps extends IconProps {
  /** The ring's colour. */
  startColor?: ColorValue;
  /** The arc's colour. */
  stopColor?: ColorValue;
  /** The ring's opacity. */
  stopOpacity?: number;
}

const ARC = 'M17.46 10.78a7.5 7.5 0 0 1-6.68 6.68';
const RING_LINE = { ...LINE, strokeWidth: components.iconStrokeEmphasis };

export function Loading({ startColor, stopColor, stopOpacity = 0.3, ...surface }: LoadingProps) {
  return (
    <RootSvg size={components.iconSizeSm} viewBox={GRID} {...surface}>
      <Path
        {...RING_LINE}
        d={RING}
        stroke={startColor ?? stopColor ?? iconColors.loading}
        strokeOpacity={stopOpacity}
      />
      <Path {...RING_LINE} d={ARC} stroke={stopColor ?? startColor ?? iconColors.loading} />
    </RootSvg>
  );
}
