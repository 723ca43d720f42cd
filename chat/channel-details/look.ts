import { isRightToLeft } from '../../platform';
import type { ChatTheme } from '../theme/defaultTheme';
import { primitives } from '../theme/tokens/primitives';

export const ICON_SIZE = 20;
export const ROW_HEIGHT = 48;

export const row = { alignItems: 'center', flexDirection: 'row' } as const;

/** A text follows the layout's direction, whatever its own language. */
export const directed = () => ({ writingDirection: isRightToLeft() ? 'rtl' : 'ltr' }) as const;

export const card = ({ semantics }: ChatTheme) =>
  ({
    backgroundColor: semantics.backgroundCoreSurfaceCard,
    borderRadius: primitives.radiusLg,
    overflow: 'hidden',
  }) as const;

export const pressedRow = ({ semantics }: ChatTheme) => ({
  backgroundColor: semantics.backgroundUtilityPressed,
  borderRadius: primitives.radiusLg,
});

export type ListSlots = ChatTheme['channelDetails']['memberList'];

/** A list that fills its screen, and leaves `paddingBottom` free under its last row. */
export const listStyles = ({ container, list, listContent }: ListSlots, paddingBottom = 0) => ({
  container: { flex: 1, ...container },
  list: { flex: 1, ...list },
  listContent: { flexGrow: 1, paddingBottom, ...listContent },
});
