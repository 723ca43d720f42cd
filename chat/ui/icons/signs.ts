/*
 * Defines the small signs: ticks, crosses, dots and ringed symbols, mostly short strokes on the
 * shared ring or frame. Second names such as `Tick` are the same component as the first, so a
 * change to one shows in the other.
 */
import { drawIcon } from './drawIcon';
import { box, circle, dot, FRAME, RING } from './shapes';

/**
 * The positions lie 5.5 apart around the grid's middle, 10. The callback decides whether they run
 * across or down, and may return several shapes for each.
 */
const threeDots = (at: (position: number) => string) => [4.5, 10, 15.5].map(at).join('');

export const Check = drawIcon({ line: 'M3.75 10.5 7.75 14.5l8.5-9' });
export const Checkmark = Check;
export const Tick = Check;
/**
 * The second tick has only a stub of its short arm and lies 5.25 units to the right of the first.
 */
export const CheckAll = drawIcon({ line: 'M1.25 10.75 5 14.5l8.5-9M9.5 13.75l.75.75 8.5-9' });
/**
 * The slash ends on the ring: 10 - 7.5 × 0.707 is about 4.7, and 4.7 + 10.6 = 15.3.
 */
export const CircleBan = drawIcon({ line: `${RING}M4.7 4.7l10.6 10.6` });
export const CircleMinus = drawIcon({ line: `${RING}M6.75 10h6.5` });
export const CommandsIcon = drawIcon({ line: `${FRAME}M11.75 6.5l-3.5 7` });
export const Cross = drawIcon({ line: 'M4.75 4.75l10.5 10.5M15.25 4.75l-10.5 10.5' });
export const NewClose = Cross;
export const DotGrid = drawIcon({ solid: threeDots((y) => circle(7.25, y, 1.4) + circle(12.75, y, 1.4)) });
/**
 * A corner of 1 is half the bar's width of 2, which makes its ends fully round.
 */
export const Exclamation = drawIcon({ solid: box(9, 4.75, 2, 6.75, 1) + circle(10, 14.25, 1.25) });
export const ExclamationCircle = drawIcon({ line: `${RING}M10 6.25v4.25`, solid: dot(10, 13.5) });
export const InfoTooltip = drawIcon({ line: `${RING}M10 9.5v4.25`, solid: dot(10, 6.5) });
export const MenuPointHorizontal = drawIcon({ solid: threeDots((x) => circle(x, 10, 1.5)) });
export const Minus = drawIcon({ line: 'M3.75 10h12.5' });
export const Plus = drawIcon({ line: 'M3.75 10h12.5M10 3.75v12.5' });
export const Time = drawIcon({ line: `${RING}M10 5.75V10l3 1.75` });
export const Warning = drawIcon({
  line: 'M8.3 3.9a1.95 1.95 0 0 1 3.4 0l5.8 9.9a1.95 1.95 0 0 1-1.7 2.95H4.2a1.95 1.95 0 0 1-1.7-2.95ZM10 7.5v3.25',
  solid: dot(10, 13.5),
});
export const XCircle = drawIcon({ line: `${RING}M7.5 7.5l5 5M12.5 7.5l-5 5` });
