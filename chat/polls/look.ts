import { Platform } from 'react-native';
import { isRightToLeft } from '../../platform';
import type { ChatTheme } from '../theme/defaultTheme';
import { primitives } from '../theme/tokens/primitives';
import { smallText, strongText } from '../ui/textStyles';

type Semantics = ChatTheme['semantics'];

/** A phone turns "left" round in a right-to-left layout; a browser does not. */
export const startAligned = () =>
  ({ textAlign: Platform.OS === 'web' && isRightToLeft() ? 'right' : 'left' }) as const;

/** A text field is turned round nowhere. A browser's own focus ring ignores its width unless it has a style. */
export const textField = () =>
  ({
    fontSize: primitives.typographyFontSizeMd,
    outlineStyle: 'solid',
    outlineWidth: 0,
    textAlign: isRightToLeft() ? 'right' : 'left',
  }) as const;

export const row = { alignItems: 'center', flexDirection: 'row' } as const;

export const spreadRow = { ...row, gap: primitives.spacingMd, justifyContent: 'space-between' } as const;

export const tightText = { ...smallText, lineHeight: primitives.typographyLineHeightTight } as const;

export const page = (semantics: Semantics) => ({
  backgroundColor: semantics.backgroundCoreElevation1,
  flex: 1,
});

export const card = (semantics: Semantics) => ({
  backgroundColor: semantics.backgroundCoreSurfaceCard,
  borderRadius: primitives.radiusLg,
});

/** The strip at the foot of a card that holds its button. */
export const cardFoot = (semantics: Semantics) => ({
  borderTopColor: semantics.borderCoreDefault,
  borderTopWidth: 1,
});

export const cardLabel = (semantics: Semantics) => ({
  ...smallText,
  ...startAligned(),
  color: semantics.textTertiary,
  fontWeight: primitives.typographyFontWeightMedium,
});

export const cardTitle = (semantics: Semantics) => ({
  ...strongText,
  ...startAligned(),
  color: semantics.textPrimary,
  fontSize: primitives.typographyFontSizeLg,
  lineHeight: primitives.typographyLineHeightRelaxed,
});
