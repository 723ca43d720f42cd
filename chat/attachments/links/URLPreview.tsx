/*
 * Draws a link in one of two shapes by giving the same card component a different cover size,
 * number of description lines and set of styles. The full shape reads the theme's `card` entry and
 * the compact one `compactUrlPreview`, and both style hooks fill the same keys for the card. Where
 * a style takes something from the theme, it is spread last, so that the theme wins over the
 * defaults.
 */
import { View } from 'react-native';
import { createStyles } from '../../theme/createStyles';
import { primitives } from '../../theme/tokens/primitives';
import { centred, square } from '../../ui/shapes';
import { finePrint } from '../../ui/textStyles';
import { CARD_WIDTH, cardTitle, textColumn } from '../cardStyles';
import { LinkCard, type URLPreviewProps } from './LinkCard';

/**
 * Goes both to the card as its cover size and into the `coverBox` style, so that the two cannot
 * drift apart.
 */
const COVER = { height: 144, width: CARD_WIDTH };
const COMPACT_COVER = square(40);

/** A link's picture above its title, text and address. */
export function URLPreview(props: URLPreviewProps) {
  return <LinkCard {...props} coverSize={COVER} descriptionLines={2} look={useFullStyles()} />;
}

URLPreview.displayName = 'URLPreview{messageItemView{card}}';

/** A link's title, text and address beside a small picture. */
export function URLPreviewCompact(props: URLPreviewProps) {
  const styles = useCompactStyles();
  return (
    <View style={styles.wrapper}>
      <LinkCard {...props} coverSize={COMPACT_COVER} descriptionLines={1} look={styles} />
    </View>
  );
}

URLPreviewCompact.displayName = 'URLPreviewCompact{messageItemView{urlPreviewCompact}}';

/**
 * The hidden overflow cuts the cover off at the rounded corners.
 */
const box = { borderRadius: primitives.radiusLg, maxWidth: CARD_WIDTH, overflow: 'hidden' } as const;
const linkRow = {
  alignItems: 'center',
  flexDirection: 'row',
  gap: primitives.spacingXxs,
  maxWidth: '100%',
} as const;
/**
 * Text in a row does not shrink by default in React Native, so without `flexShrink` a long address
 * would run out of the card.
 */
const linkText = { ...finePrint, flexShrink: 1 };

const useFullStyles = createStyles(({ messageItemView: { card } }) => {
  // The theme keeps the title and description styles inside the footer's, so they are taken out
  // before the rest is spread into the footer's own style.
  const { description, title, ...footer } = card.footer;
  return {
    cardCover: { ...card.cover },
    cardFooter: { ...textColumn, padding: primitives.spacingSm, ...footer },
    container: { ...box, ...card.container },
    coverBox: { ...centred, height: COVER.height, minWidth: COVER.width },
    description: { ...finePrint, ...description },
    linkPreview: { ...linkRow, ...card.linkPreview },
    linkPreviewText: { ...linkText, ...card.linkPreviewText },
    title: { ...cardTitle, ...title },
  };
});

const useCompactStyles = createStyles(({ messageItemView: { compactUrlPreview: card } }) => ({
  cardCover: { ...card.cardCover },
  cardFooter: { ...textColumn, flexShrink: 1, ...card.cardFooter },
  container: {
    ...box,
    alignItems: 'center',
    flexDirection: 'row',
    gap: primitives.spacingXs,
    paddingEnd: primitives.spacingSm,
    paddingStart: primitives.spacingXs,
    paddingVertical: primitives.spacingXs,
    ...card.container,
  },
  coverBox: { ...centred, ...COMPACT_COVER, borderRadius: primitives.radiusMd, overflow: 'hidden' },
  description: { ...finePrint, ...card.description },
  linkPreview: { ...linkRow, ...card.linkPreview },
  linkPreviewText: { ...linkText, ...card.linkPreviewText },
  title: { ...cardTitle, ...card.title },
  wrapper: { ...card.wrapper },
}));
