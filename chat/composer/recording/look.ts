import { primitives } from '../../theme/tokens/primitives';
import { strongText } from '../../ui/textStyles';
import { row } from '../look';

export const ICON_SIZE = { height: 20, width: 20 } as const;

export const runningTime = { ...strongText, fontVariant: ['tabular-nums' as const] };

export const iconAndTime = { ...row, gap: primitives.spacingSm } as const;

/** The row above the controls. It is the same while recording and after the stop, so that nothing jumps. */
export const headerRow = {
  ...row,
  gap: primitives.spacingMd,
  height: 48,
  justifyContent: 'space-between',
  paddingHorizontal: primitives.spacingSm + primitives.spacingXxxs,
} as const;
