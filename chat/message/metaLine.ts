import { primitives } from '../theme/tokens/primitives';

export const META_ICON_SIZE = 16;

/** A line of small print above or below a bubble. */
export const metaLine = {
  alignItems: 'center',
  flexDirection: 'row',
  gap: primitives.spacingXxs,
  maxWidth: '100%',
  paddingVertical: primitives.spacingXxs,
} as const;
