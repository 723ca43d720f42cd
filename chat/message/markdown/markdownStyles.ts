/*
 * Makes the table of styles that markdown nodes are drawn with, and keeps each table for reuse. A
 * table starts from fixed styles, takes the app's overrides, and then gets the entries that depend
 * on the theme's colours and the look of the message. `getMarkdownStyles` searches by semantics,
 * then overrides, then look, and calls `buildStyles` on a miss alone. The first two steps go by
 * object identity, so callers need to pass the same objects again to find their table.
 */
import { StyleSheet } from 'react-native';
import type { ChatTheme } from '../../theme/defaultTheme';
import type { MarkdownStyleSlots } from '../../theme/sections/styleSlots';
import { primitives } from '../../theme/tokens/primitives';

const { radiusXxs, spacingXs, spacingXxs } = primitives;
const fontSize = primitives.typographyFontSizeMd;
const body = { fontSize, lineHeight: primitives.typographyLineHeightNormal };
const block = { marginBottom: spacingXs, marginTop: spacingXs };

/**
 * Sizes are multiples of the body size, with a line a quarter higher than the letters: at a body
 * size of 16, `heading(1.5)` gives size 24 and line height 30.
 */
const heading = (scale: number) => ({ fontSize: fontSize * scale, lineHeight: fontSize * scale * 1.25 });

/** An override of one of these takes its place whole. */
const REPLACEABLE: MarkdownStyleSlots = {
  del: { textDecorationLine: 'line-through' },
  em: { fontStyle: 'italic' },
  heading: { ...block, fontWeight: primitives.typographyFontWeightSemiBold },
  heading1: heading(2),
  heading2: heading(1.5),
  heading3: heading(1.25),
  heading4: heading(1),
  heading5: heading(0.875),
  heading6: heading(0.75),
  list: block,
  listItemNumber: { fontWeight: 'bold' },
  listItemText: { flexShrink: 1, minWidth: 0 },
  listRow: { flexDirection: 'row' },
  paragraphWithImage: block,
  strong: { fontWeight: 'bold' },
  u: { textDecorationLine: 'underline' },
};

interface Look {
  isMyMessage: boolean;
  onlyEmojis: boolean;
  writingDirection: 'ltr' | 'rtl';
}

type Semantics = ChatTheme['semantics'];

/** An override of one of these is laid over it. */
function getAdjustable(semantics: Semantics, { isMyMessage, onlyEmojis }: Look): MarkdownStyleSlots {
  // With no line height here, an override that enlarges a message of emojis is not held to the
  // line height of body text.
  const line = onlyEmojis ? { fontSize } : body;
  const code = { ...body, backgroundColor: semantics.backgroundCoreSurfaceSubtle, fontFamily: 'monospace' };
  const borderColor = semantics.borderCoreStrong;
  return {
    // Underlined, because an app's link colour may lie close to that of its text.
    autolink: { ...body, color: semantics.textLink, textDecorationLine: 'underline' },
    blockQuoteSection: { flexDirection: 'row', padding: spacingXs },
    blockQuoteSectionBar: { backgroundColor: borderColor, marginEnd: spacingXs, width: 2 },
    blockQuoteText: { ...body, flexShrink: 1 },
    codeBlock: {
      ...code,
      ...block,
      color: semantics.textPrimary,
      flexGrow: 1,
      fontWeight: '500',
      padding: spacingXs,
    },
    inlineCode: {
      ...code,
      borderColor: semantics.borderCoreSubtle,
      color: semantics.accentError,
      // In a browser an inset above and below would paint over the neighbouring lines.
      paddingHorizontal: spacingXxs,
    },
    mentions: {
      ...body,
      color: semantics.chatTextMention,
      fontWeight: primitives.typographyFontWeightRegular,
    },
    paragraph: { ...line, ...block },
    paragraphCenter: { ...line, ...block },
    table: {
      ...block,
      borderColor,
      borderRadius: radiusXxs,
      borderWidth: 1,
      flexDirection: 'row',
      flexGrow: 1,
    },
    tableHeader: {
      backgroundColor: semantics.backgroundCoreSurfaceSubtle,
      flexDirection: 'row',
      justifyContent: 'space-around',
    },
    tableHeaderCell: { ...body, fontWeight: '500', padding: spacingXxs },
    tableRow: { alignItems: 'center', justifyContent: 'space-around' },
    tableRowCell: { borderColor, padding: spacingXxs },
    tableRowLast: {},
    text: { ...line, color: isMyMessage ? semantics.chatTextOutgoing : semantics.chatTextIncoming },
  };
}

function buildStyles(semantics: Semantics, overrides: MarkdownStyleSlots, look: Look) {
  // At this point an override replaces the whole entry, so `strong: { color: 'red' }` is no longer
  // bold. Names unknown to the kit pass into the table too.
  const styles = { ...REPLACEABLE, ...overrides };
  for (const [name, style] of Object.entries(getAdjustable(semantics, look))) {
    // The kit's fields come back under the override: `inlineCode: { color: 'red' }` changes the
    // colour and keeps the monospace font.
    styles[name] = { ...style, ...overrides[name] };
  }
  // Laid on last, so the direction of the message wins over one set in an override of `text`.
  styles.text = { ...styles.text, writingDirection: look.writingDirection };
  return StyleSheet.create(styles);
}

/**
 * One shared object, since a new `{}` for each call would be a new WeakMap key and miss the cache
 * every time.
 */
const NO_OVERRIDES = {};
/**
 * Weak keys let the tables of a dropped theme or set of overrides be collected.
 */
const built = new WeakMap<Semantics, WeakMap<MarkdownStyleSlots, Record<string, MarkdownStyleSlots>>>();

/**
 * The styles by kind of node. Messages that look alike share one table. `paragraphCenter`, `paragraphWithImage` and
 * `tableRowLast` serve only an app's own rules.
 */
export function getMarkdownStyles(
  semantics: Semantics,
  look: Look,
  overrides: MarkdownStyleSlots = NO_OVERRIDES,
) {
  const byOverrides =
    built.get(semantics) ?? new WeakMap<MarkdownStyleSlots, Record<string, MarkdownStyleSlots>>();
  const byLook = byOverrides.get(overrides) ?? {};
  built.set(semantics, byOverrides.set(overrides, byLook));
  // The values join in the order in which `look` was written, as in `true,false,ltr`. Callers have
  // to keep the order of `Look`: with the two booleans swapped, different looks would share a key.
  const key = Object.values(look).join();
  byLook[key] ??= buildStyles(semantics, overrides, look);
  return byLook[key];
}
