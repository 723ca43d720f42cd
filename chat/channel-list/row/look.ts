/*
 * Holds the sizes and styles that the pieces of a row share, so that their texts and icons match.
 */
import { primitives } from '../../theme/tokens/primitives';
import { smallText } from '../../ui/textStyles';

export const LINE_ICON_SIZE = 16;

export const line = { alignItems: 'center', flexDirection: 'row', gap: primitives.spacingXxs } as const;

/**
 * React Native doesn't shrink a view by default, so without `flexShrink` a long line would push
 * its neighbours out of the row.
 */
export const shrinkingLine = { ...line, flexShrink: 1 } as const;

export const lineText = { ...smallText, flexShrink: 1, includeFontPadding: false } as const;

export const prefixText = { ...smallText, fontWeight: primitives.typographyFontWeightSemiBold } as const;

/** A very long name leaves room for the message. */
export const senderLimits = { flexShrink: 0, maxWidth: 160 } as const;
