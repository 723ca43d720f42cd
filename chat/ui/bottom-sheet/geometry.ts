// A modal spans the whole window, which on a computer or a tablet is far wider than a sheet's rows.
export const BOTTOM_SHEET_MAX_WIDTH = 640;
export const BOTTOM_SHEET_HANDLE_HEIGHT = 4;
export const BOTTOM_SHEET_HANDLE_MARGIN_VERTICAL = 8;
export const BOTTOM_SHEET_HANDLE_TOTAL_HEIGHT =
  BOTTOM_SHEET_HANDLE_HEIGHT + 2 * BOTTOM_SHEET_HANDLE_MARGIN_VERTICAL;

const TOP_MARGIN = 16;
const LANDSCAPE_SHARE = 0.9;

// Velocities are in points a second, downwards positive.
const CLOSE_VELOCITY = 500;
const CLOSE_FROM_TOP_VELOCITY = 2200;
const RAISE_VELOCITY = -800;
const LOWER_VELOCITY = 120;
const PROJECTION_SECONDS = 0.2;
const CLOSE_FROM_TOP_SHARE = 0.96;

export interface SheetHeights {
  /** How much of the panel shows at the base snap point. */
  baseHeight: number;
  /** The panel's own height, and so the translation that hides it. */
  maxHeight: number;
}

export function getBottomSheetMaxHeight(window: {
  height: number;
  insets: { bottom: number; top: number };
  isLandscape: boolean;
}) {
  const room = Math.max(0, window.height - window.insets.top - window.insets.bottom - TOP_MARGIN);
  return window.isLandscape ? Math.round(room * LANDSCAPE_SHARE) : room;
}

export function getBottomSheetBaseHeight({
  contentHeight,
  enableDynamicSizing,
  height,
  maxHeight,
}: {
  contentHeight?: number;
  enableDynamicSizing: boolean;
  height: number;
  maxHeight: number;
}) {
  'worklet';
  const capped = Math.min(height, maxHeight);
  if (!enableDynamicSizing || contentHeight === undefined) return capped;
  return Math.min(Math.max(0, contentHeight) + BOTTOM_SHEET_HANDLE_TOTAL_HEIGHT, capped);
}

export function getBottomSheetSnapPoints({ baseHeight, maxHeight }: SheetHeights) {
  'worklet';
  return baseHeight === maxHeight ? [baseHeight] : [baseHeight, maxHeight];
}

export function getBottomSheetTopSnapIndex({ baseHeight, maxHeight }: SheetHeights): number {
  'worklet';
  return baseHeight === maxHeight ? 0 : 1;
}

export function getBottomSheetSnapPointTranslateY({
  baseHeight,
  maxHeight,
  snapIndex,
}: SheetHeights & { snapIndex: number }) {
  'worklet';
  return snapIndex <= 0 ? maxHeight - baseHeight : 0;
}

export function getBackdropOpacity({
  baseHeight,
  maxHeight,
  translateY,
}: SheetHeights & { translateY: number }) {
  'worklet';
  return Math.min(1, Math.max(0, maxHeight - translateY) / Math.max(1, baseHeight));
}

/** Where a panel goes that was dragged from `snapIndex` and let go at `translateY`. */
export function getReleaseTarget({
  baseHeight,
  maxHeight,
  snapIndex,
  translateY,
  velocity,
}: SheetHeights & { snapIndex: number; translateY: number; velocity: number }): number | 'close' {
  'worklet';
  const baseY = maxHeight - baseHeight;
  const hasTop = getBottomSheetTopSnapIndex({ baseHeight, maxHeight }) > 0;
  const fromTop = hasTop && snapIndex > 0;
  const closes = fromTop
    ? velocity > CLOSE_FROM_TOP_VELOCITY ||
      translateY + velocity * PROJECTION_SECONDS > baseY + baseHeight * CLOSE_FROM_TOP_SHARE
    : velocity > CLOSE_VELOCITY || translateY - baseY > maxHeight / 2;

  if (closes) return 'close';
  if (!hasTop || (fromTop && velocity > LOWER_VELOCITY)) return 0;
  return velocity < RAISE_VELOCITY || translateY < baseY / 2 ? 1 : 0;
}
