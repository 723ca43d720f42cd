import { Path } from 'react-native-svg';
import { isRightToLeft } from '../../../platform';
import { components } from '../../theme/tokens/components';
import { iconColors } from '../../theme/tokens/iconColors';
import type { IconComponent, IconProps } from './IconProps';
import { RootPath, RootSvg } from './RootSvg';
import { GRID } from './shapes';

export const LINE = {
  fill: 'none',
  strokeLinecap: 'round',
  strokeLinejoin: 'round',
  strokeWidth: components.iconStrokeDefault,
} as const;

const MIRROR = 'matrix(-1 0 0 1 20 0)';

interface Drawing {
  /** Path data of the lines. */
  line?: string;
  /** Path data of the filled shapes. */
  solid?: string;
  /** The layout in which a drawing that faces a direction is turned round. */
  mirrorIn?: 'ltr' | 'rtl';
  /** The line keeps the set's width whatever the caller asks for. */
  fixedWidth?: boolean;
  size?: number;
  /** Wins over a caller's. */
  testID?: string;
}

const transformOf = ({ mirrorIn }: Drawing) =>
  mirrorIn === (isRightToLeft() ? 'rtl' : 'ltr') ? MIRROR : undefined;

/** An icon in one colour, which it takes from whichever of `stroke`, `pathFill` and `fill` is given. */
export function drawIcon(drawing: Drawing): IconComponent {
  const { fixedWidth, line, size = components.iconSizeMd, solid } = drawing;
  // biome-ignore lint/correctness/noComponentHookFactories: called once for each icon, while its module loads
  return function Icon({ fill, pathFill, stroke, strokeWidth, testID, ...surface }: IconProps) {
    const transform = transformOf(drawing);
    const lineColor = stroke ?? pathFill ?? fill ?? iconColors.unset;
    const lineWidth = fixedWidth ? LINE.strokeWidth : (strokeWidth ?? LINE.strokeWidth);
    const solidColors = line ? { fill: lineColor } : { fill, pathFill, stroke };
    return (
      <RootSvg fill="none" size={size} viewBox={GRID} {...surface} testID={drawing.testID ?? testID}>
        {line && <Path {...LINE} d={line} stroke={lineColor} strokeWidth={lineWidth} transform={transform} />}
        {solid && <RootPath {...solidColors} d={solid} transform={transform} />}
      </RootSvg>
    );
  };
}

/** An outline that its caller paints: `stroke` colours the line, which has no colour of its own, and `fill` fills it. */
export function drawOutline(
  drawing: Pick<Drawing, 'line' | 'mirrorIn' | 'size'> & { viewBox?: string },
): IconComponent {
  const { line, size = components.iconSizeMd, viewBox = GRID } = drawing;
  // biome-ignore lint/correctness/noComponentHookFactories: called once for each icon, while its module loads
  return function Icon({ fill = LINE.fill, stroke, strokeWidth = LINE.strokeWidth, ...surface }: IconProps) {
    const paint = { ...LINE, fill, stroke, strokeWidth };
    return (
      <RootSvg size={size} viewBox={viewBox} {...surface}>
        <Path {...paint} d={line} transform={transformOf(drawing)} />
      </RootSvg>
    );
  };
}
