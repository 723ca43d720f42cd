/*
 * Draws a link's preview card: an optional cover, title and text, then a row with the address. The
 * callers supply the measures and the look, while colours for the message's side come from a
 * shared hook. A press opens the link, or the cover's address when there is no link, unless the
 * pressable's overrides say otherwise.
 */
import type { ComponentType } from 'react';
import {
  type ImageProps,
  type StyleProp,
  StyleSheet,
  Text,
  type TextStyle,
  View,
  type ViewStyle,
} from 'react-native';
import { FileTypes, type MessageAttachment } from '../../../clients/chat';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { useChatConfigContext } from '../../root/contexts/ChatConfigContext';
import { openUrlSafely } from '../../root/openUrlSafely';
import { VideoPlayIndicator } from '../../ui/badges/VideoPlayIndicator';
import { getResizedImageUrl } from '../../ui/image/getResizedImageUrl';
import { AttachmentPressable, type AttachmentPressProps } from '../AttachmentPressable';
import { useSideStyles } from '../cardStyles';
import { GalleryImage } from '../media/GalleryImage';

type LinkCardStyles = Record<'cardCover' | 'cardFooter' | 'container' | 'linkPreview', StyleProp<ViewStyle>> &
  Record<'description' | 'linkPreviewText' | 'title', StyleProp<TextStyle>>;

export interface URLPreviewProps extends AttachmentPressProps {
  attachment: MessageAttachment;
  /** Draws the cover, in place of the registry's. */
  ImageComponent?: ComponentType<ImageProps>;
  /**
   * In the container, the footer and the texts these come after the look's styles, so they win
   * where both set a property.
   */
  styles?: Partial<LinkCardStyles>;
}

interface LinkCardProps extends URLPreviewProps {
  /**
   * Goes into the request for a resized cover; the box on the screen gets its size from the look's
   * styles.
   */
  coverSize: { height: number; width: number };
  descriptionLines: number;
  /**
   * The cover's box is kept apart from the styles above, so callers of the card cannot replace it
   * by name.
   */
  look: LinkCardStyles & { coverBox: StyleProp<ViewStyle> };
}

/**
 * A long address is cut to one line, and without this the icon beside it could be squeezed.
 */
const UNSHRINKING = { flexShrink: 0 };

function LinkRow({
  link,
  style,
  textStyle,
}: {
  link?: string;
  style: StyleProp<ViewStyle>;
  textStyle: StyleProp<TextStyle>;
}) {
  // The icon needs a single colour value, so the text's style list is flattened and its last
  // colour is used. The icon thus follows a colour set through the styles.
  const { icons } = useComponentsContext();
  return (
    <View style={style}>
      <icons.Link size={12} stroke={StyleSheet.flatten(textStyle)?.color} style={UNSHRINKING} />
      <Text numberOfLines={1} style={textStyle}>
        {link}
      </Text>
    </View>
  );
}

/** What the full and the compact link card share: all but their measures. */
export function LinkCard({
  attachment,
  coverSize,
  descriptionLines,
  ImageComponent,
  look,
  styles = {},
  ...overrides
}: LinkCardProps) {
  const { image_url, og_scrape_url, text, thumb_url, title, title_link, type } = attachment;
  const side = useSideStyles();
  const { resizableCDNHosts } = useChatConfigContext();
  // The scraped address comes before the title's link, and an empty string counts as absent.
  const link = og_scrape_url || title_link;
  // The full image is preferred to the thumbnail. With neither, the card has no cover at all.
  const cover = image_url || thumb_url;

  // The pressable is told the link only, which may be undefined, even where the default press
  // would open the cover. The cover is hidden from screen readers. Its play sign needs both the
  // video type and a scraped address, so a video with a title link alone shows a plain cover.
  return (
    <AttachmentPressable
      additionalInfo={{ url: link }}
      defaultHandler={() => openUrlSafely(link || cover)}
      emitter="urlPreview"
      overrides={overrides}
      style={[side.surface, look.container, styles.container]}
      testID="card-attachment"
    >
      {cover ? (
        <View aria-hidden style={[look.coverBox, styles.cardCover, look.cardCover]}>
          <GalleryImage
            ImageComponent={ImageComponent}
            uri={getResizedImageUrl({ ...coverSize, resizableCDNHosts, resize: 'crop', url: cover })}
          />
          {type === FileTypes.Video && og_scrape_url ? <VideoPlayIndicator size="lg" /> : null}
        </View>
      ) : null}
      <View style={[look.cardFooter, styles.cardFooter]}>
        {title ? (
          <Text numberOfLines={1} style={[side.text, look.title, styles.title]}>
            {title}
          </Text>
        ) : null}
        {text ? (
          <Text numberOfLines={descriptionLines} style={[side.text, look.description, styles.description]}>
            {text}
          </Text>
        ) : null}
        <LinkRow
          link={link}
          style={[look.linkPreview, styles.linkPreview]}
          textStyle={[side.text, look.linkPreviewText, styles.linkPreviewText]}
        />
      </View>
    </AttachmentPressable>
  );
}
