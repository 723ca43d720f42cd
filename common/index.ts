export { clamp } from './clamp';
export { type DeepPartial, deepMerge, isPlainRecord } from './deepMerge';
export { oncePerTheme } from './oncePerTheme';
export { signsOf } from './signsOf';
export { useStableCallback } from './useStableCallback';
export { useTrueAfter } from './useTrueAfter';
export { useWhileShown } from './useWhileShown';
