/*
 * Gives the livestream's bars their common styles: `barAt` stretches a bar along one edge, and the
 * two constants share its row equally, with their content drawn to the outer ends.
 */
import type { CallTheme } from '../../providers/theme/defaultTheme';
import { Z_INDEX } from '../../providers/theme/stacking';

/** A bar that lies over the picture, along one edge. */
export const barAt = (edge: 'top' | 'bottom', { colors }: CallTheme) =>
  ({
    [edge]: 0,
    alignItems: 'center',
    backgroundColor: colors.sheetOverlay,
    flexDirection: 'row',
    left: 0,
    paddingHorizontal: 8,
    paddingVertical: 16,
    position: 'absolute',
    right: 0,
    zIndex: Z_INDEX.IN_FRONT,
  }) as const;

export const AT_START = { alignItems: 'flex-start', flex: 1 } as const;
export const AT_END = { alignItems: 'flex-end', flex: 1 } as const;
