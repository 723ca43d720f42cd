export { clamp } from './clamp';
export { type DeepPartial, deepMerge, isPlainRecord } from './deepMerge';
export { DOUBLE_TAP_MS } from './doubleTap';
export { oncePerTheme } from './oncePerTheme';
export { signsOf } from './signsOf';
export { useJustChanged } from './useJustChanged';
export { useStableCallback } from './useStableCallback';
export { useTrueAfter } from './useTrueAfter';
export { useWhileShown } from './useWhileShown';
