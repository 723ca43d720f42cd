/*
 * Holds the styles of the bubble and of the pressable area around it, drawn from design tokens and
 * the theme. The theme's container style is split in two: its corner radii shape the bubble, and
 * what remains styles the area. Fill colours are kept apart in a module-wide cache, since they
 * arrive per bubble and not with the theme.
 */
import { type ColorValue, StyleSheet, type ViewStyle } from 'react-native';
import { createStyles } from '../../theme/createStyles';
import { components } from '../../theme/tokens/components';
import { primitives } from '../../theme/tokens/primitives';

const ROUND = components.messageBubbleRadiusGroupBottom;
const TAIL = components.messageBubbleRadiusTail;
const INSET = primitives.spacingXs;

/**
 * Lives as long as the module and gains one entry for each distinct colour.
 */
const fills = new Map<ColorValue | undefined, ViewStyle>();

/** One style for each colour: a browser would have to parse and apply a fresh one for every bubble. */
export function fillWith(backgroundColor?: ColorValue): ViewStyle {
  // Undefined is a key like any other, so all bubbles without a colour share one style too.
  const fill = fills.get(backgroundColor) ?? StyleSheet.create({ fill: { backgroundColor } }).fill;
  fills.set(backgroundColor, fill);
  return fill;
}

export const useContentStyles = createStyles(({ messageItemView: { content } }) => {
  // The theme's corners belong to the bubble, the rest of its container to the pressable area around it.
  const {
    borderBottomLeftRadius,
    borderBottomRightRadius,
    borderRadius,
    borderTopLeftRadius = ROUND,
    borderTopRightRadius = ROUND,
    ...area
  } = content.container;
  // A bottom radius from the theme beats the one passed in: with `borderBottomLeftRadius: 4`, the
  // bottom start corner is 4 with or without a tail. Left maps to start and right to end, so the
  // corners mirror in right-to-left layouts.
  const bubble = (bottomStart: number, bottomEnd: number) =>
    ({
      borderBottomEndRadius: borderBottomRightRadius ?? bottomEnd,
      borderBottomStartRadius: borderBottomLeftRadius ?? bottomStart,
      borderTopEndRadius: borderTopRightRadius,
      borderTopStartRadius: borderTopLeftRadius,
      overflow: 'hidden',
    }) as const;

  // Theme values are spread after the built-in ones, so a theme can replace the cursor. Spreading
  // also turns a missing theme entry into an empty style.
  return {
    area: { cursor: 'auto', ...area },
    round: bubble(ROUND, ROUND),
    tailAtStart: bubble(TAIL, ROUND),
    tailAtEnd: bubble(ROUND, TAIL),
    noBorder: { borderWidth: 0 },
    inner: { ...content.containerInner },
    newest: { ...content.lastMessageContainer },
    endOfRun: { ...content.messageGroupedSingleOrBottomContainer },
    withinRun: { ...content.messageGroupedTopContainer },
    rowFromStart: { flexDirection: 'row' },
    rowFromEnd: { flexDirection: 'row-reverse' },
    body: { flexShrink: 1, minWidth: 0 },
    column: { gap: INSET },
    topInset: { paddingTop: INSET },
    sideInsets: { paddingHorizontal: INSET },
    bottomInset: { paddingBottom: INSET },
    columnSlot: { ...content.contentContainer },
  };
});
