import type { OverlayRect } from '../../root/contexts/MessageOverlayContexts';

export const MARGIN = 8;
const ASSUMED_BOTTOM_INSET = 60;

/** The heights in the window between which the message and its two items must stay. */
export interface Bounds {
  maxY: number;
  minY: number;
}

export const getBounds = (windowHeight: number, insets: { bottom: number; top: number }): Bounds => ({
  maxY: windowHeight - (insets.bottom || ASSUMED_BOTTOM_INSET) - MARGIN,
  minY: insets.top + MARGIN,
});

export interface Placement {
  /** How far the bottom item moves down from where it was reported. */
  bottomShiftY: number;
  /** By how much the message is taller than the room between the items. */
  maxScroll: number;
  /** How far the message and the top item move down. */
  messageShiftY: number;
}

/** Moves the three as little as lets them fit. An item that is absent, or not yet measured, needs no room. */
export function solvePlacement(
  { maxY, minY }: Bounds,
  message?: OverlayRect,
  top?: OverlayRect,
  bottom?: OverlayRect,
): Placement {
  'worklet';
  if (!message) return { bottomShiftY: 0, maxScroll: 0, messageShiftY: 0 };
  const highest = minY + (top?.h ?? 0);
  const lowest = maxY - (bottom?.h ?? 0) - message.h;
  const messageY = Math.max(highest, Math.min(message.y, lowest));
  const maxScroll = Math.max(0, highest - lowest);
  return {
    bottomShiftY: bottom ? messageY + message.h - maxScroll - bottom.y : 0,
    maxScroll,
    messageShiftY: messageY - message.y,
  };
}

/** The left edge nearest to `x` at which an item of this width lies inside the frame. */
export function fitAcross(x: number, width: number, frame: OverlayRect) {
  'worklet';
  return Math.max(frame.x + MARGIN, Math.min(x, frame.x + frame.w - MARGIN - width));
}
