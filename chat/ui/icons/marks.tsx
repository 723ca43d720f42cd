/*
 * Makes the file-type and service marks: a coloured ground with a white sign stroked over it.
 * `drawMark` joins a ground, a colour and a sign's path data into a component while the module
 * loads. The signs are written in the units of the shared grid, and the ground's view box places
 * that grid on the page or tile.
 */
import { Path } from 'react-native-svg';
import { components } from '../../theme/tokens/components';
import { iconColors } from '../../theme/tokens/iconColors';
import { LINE } from './drawIcon';
import type { IconComponent, IconProps } from './IconProps';
import { RootSvg } from './RootSvg';
import { box, circle, dot, GRID } from './shapes';

/**
 * `height` and `width` are the default size and match the view box, so one unit is one point. The
 * page's box leaves 6 units left, right and below the 20-unit grid, and 14 above.
 */
interface Ground {
  shape: string;
  fold?: string;
  height: number;
  width: number;
  viewBox: string;
}

// The page's box is laid so that the set's grid falls on its lower part, where the sign stands.
const PAGE: Ground = {
  shape: 'M-2-14h17l11 11v25a4 4 0 0 1-4 4H-2a4 4 0 0 1-4-4v-32a4 4 0 0 1 4-4Z',
  fold: 'M15-14 26-3h-7a4 4 0 0 1-4-4Z',
  height: 40,
  width: 32,
  viewBox: '-6 -14 32 40',
};
const TILE: Ground = { shape: box(0, 0, 20, 20, 5), height: 20, width: 20, viewBox: GRID };

/** A white sign on a ground of its own colour, so it reads on any background and takes no colour inputs. */
function drawMark(ground: Ground, color: string, sign: string): IconComponent {
  // biome-ignore lint/correctness/noComponentHookFactories: called once for each icon, while its module loads
  return function Mark({
    size,
    height = size ?? ground.height,
    width = size ?? ground.width,
    ...surface
  }: IconProps) {
    // `size` sets both sides, so a page given only `size` 24 gets a 24 by 24 surface; an explicit
    // `height` or `width` wins. What follows the spread cannot be replaced by a caller, while
    // `viewBox` can.
    return (
      <RootSvg viewBox={ground.viewBox} {...surface} height={height} stroke="none" width={width}>
        <Path d={ground.shape} fill={color} />
        {ground.fold && <Path d={ground.fold} fill={iconColors.pageFold} />}
        <Path {...LINE} d={sign} stroke={iconColors.onMark} strokeWidth={components.iconStrokeEmphasis} />
      </RootSvg>
    );
  };
}

/**
 * The stems end on the right edge of each note: 5.25 + 2.25 = 7.5 and 14.25 + 2.25 = 16.5.
 */
export const Audio = drawMark(
  PAGE,
  iconColors.audio,
  `M7.5 15V5l9-2v10${circle(5.25, 15, 2.25)}${circle(14.25, 13, 2.25)}`,
);
export const Code = drawMark(PAGE, iconColors.code, 'M6.5 5.5 1.5 10.5l5 5M13.5 5.5l5 5-5 5');
export const DOC = drawMark(PAGE, iconColors.document, 'M2 5h16M2 11h16M2 17h10');
export const OtherFileIcon = drawMark(PAGE, iconColors.otherFile, dot(3.5, 11) + dot(10, 11) + dot(16.5, 11));
/**
 * The letters run from -1 to 21, past the grid on both sides, which the page's margins allow.
 */
export const PDF = drawMark(
  PAGE,
  iconColors.pdf,
  'M-1 16V7h2a2.6 2.6 0 0 1 0 5.2h-2M7.25 7v9h1c5.5 0 5.5-9 0-9ZM16.5 16V7H21M16.5 11.5h3.5',
);
export const Presentation = drawMark(PAGE, iconColors.presentation, `${box(2, 3, 16, 11)}M10 14v4M6 18.5h8`);
export const SpreadSheet = drawMark(
  PAGE,
  iconColors.spreadSheet,
  `${box(2, 3.5, 16, 14)}M2 10.5h16M8.5 3.5v14`,
);
export const Video = drawMark(PAGE, iconColors.video, 'M5.5 4v13l11-6.5Z');
/**
 * Negative heights reach above the grid into the upper page. The teeth alternate sides every 4
 * units.
 */
export const ZIP = drawMark(PAGE, iconColors.archive, `M7-6h3M10-2h3M7 2h3M10 6h3${box(6.5, 10.5, 7, 8)}`);

export const Giphy = drawMark(TILE, iconColors.giphy, 'M7.5 6v8l6.5-4Z');
export const GiphyIcon = Giphy;
/**
 * The quarter-unit line shows as a dot because its caps are round.
 */
export const Imgur = drawMark(TILE, iconColors.imgur, 'M10 9.5V15M10 5.25v.25');
