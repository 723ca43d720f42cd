/*
 * Turns the composer's link previews into small cards above the text. The list takes the previews
 * from `useLinkPreviews`, cuts them to the number asked for and hands each one to a card. A card
 * draws from its preview and keeps no state of its own: a press on its remove control goes to the
 * `linkPreviewsManager` of the current composer.
 */
import { Text, View } from 'react-native';
import { type LinkPreview, LinkPreviewsManager } from '../../clients/chat';
import { useComponentsContext } from '../root/components/ComponentsContext';
import { useMessageComposer } from '../root/contexts/MessageComposerContext';
import { createStyles } from '../theme/createStyles';
import { useTheme } from '../theme/ThemeContext';
import { components } from '../theme/tokens/components';
import { primitives } from '../theme/tokens/primitives';
import { square } from '../ui/shapes';
import { finePrint, strongFinePrint } from '../ui/textStyles';
import { AttachmentRemoveControl } from './AttachmentRemoveControl';
import { ContentView } from './ContentView';
import { useLinkPreviews } from './composerState';
import { row, topCorner } from './look';
import { Thumbnail } from './Thumbnail';

/**
 * Serves both as the `side` handed to `Thumbnail` and as the square in its style, so the two agree
 * until a theme overrides the style.
 */
const SIDE = 40;

/** The cards of the first links in the text whose previews have loaded. */
export function LinkPreviewList({ displayLinkCount = 1 }: { displayLinkCount?: number }) {
  // With the default of 1, three previews give one card, and 0 gives none. The address is the key,
  // so a card that moves up keeps its identity.
  return useLinkPreviews()
    .slice(0, displayLinkCount)
    .map((preview) => <LinkPreviewCard key={preview.og_scrape_url} linkPreview={preview} />);
}

/**
 * It checks the preview's status itself because it is also exported for use outside the list. The
 * hooks stand before that check, since React needs the same hooks in each render.
 */
export function LinkPreviewCard({ linkPreview }: { linkPreview: LinkPreview }) {
  const styles = useStyles();
  const { semantics } = useTheme().theme;
  const { icons } = useComponentsContext();
  const { linkPreviewsManager } = useMessageComposer();
  const { previewIsLoaded, previewIsLoading } = LinkPreviewsManager;
  if (!previewIsLoaded(linkPreview) && !previewIsLoading(linkPreview)) return null;

  const { image_url, og_scrape_url, text, thumb_url, title } = linkPreview;
  // `||` also passes over an empty string: an `image_url` of '' falls back to `thumb_url`, and if
  // both are empty the frame is left out as well.
  const picture = image_url || thumb_url;
  return (
    <ContentView style={styles.wrapper} testID="composer-link-preview">
      <View style={styles.card}>
        {picture ? (
          <View style={styles.imageWrapper}>
            <Thumbnail side={SIDE} style={styles.thumbnail} uri={picture} />
          </View>
        ) : null}
        <View style={styles.metadata}>
          {title ? (
            <Text numberOfLines={1} style={styles.title}>
              {title}
            </Text>
          ) : null}
          {text ? (
            <Text numberOfLines={1} style={styles.text}>
              {text}
            </Text>
          ) : null}
          <View style={styles.link}>
            <View style={styles.linkIcon}>
              <icons.Link size={finePrint.fontSize} stroke={semantics.chatTextOutgoing} />
            </View>
            <Text numberOfLines={1} style={styles.text}>
              {og_scrape_url}
            </Text>
          </View>
        </View>
      </View>
      <View style={styles.dismiss}>
        <AttachmentRemoveControl
          onPress={() => linkPreviewsManager.dismissPreview(og_scrape_url)}
          testID="composer-link-preview-dismiss"
        />
      </View>
    </ContentView>
  );
}

/**
 * The theme's slot is spread last in each style, so an app's value wins over the default beside
 * it. `imageWrapper` and `linkIcon` have no default here.
 */
const useStyles = createStyles(({ messageComposer: { linkPreviewList: slot }, semantics }) => ({
  wrapper: { padding: primitives.spacingXxs, ...slot.wrapper },
  card: {
    ...row,
    backgroundColor: semantics.chatBgOutgoing,
    borderRadius: components.messageBubbleRadiusAttachment,
    gap: primitives.spacingXs,
    padding: primitives.spacingXs,
    ...slot.container,
  },
  imageWrapper: slot.imageWrapper,
  thumbnail: { ...square(SIDE), borderRadius: primitives.radiusMd, ...slot.thumbnail },
  metadata: { flexShrink: 1, paddingEnd: primitives.spacingXs, ...slot.metadataContainer },
  title: { ...strongFinePrint, color: semantics.chatTextOutgoing, ...slot.titleText },
  text: { ...finePrint, color: semantics.chatTextOutgoing, flexShrink: 1, ...slot.text },
  link: { ...row, gap: primitives.spacingXxs, ...slot.linkContainer },
  linkIcon: slot.linkIcon,
  dismiss: { ...topCorner, ...slot.dismissWrapper },
}));
