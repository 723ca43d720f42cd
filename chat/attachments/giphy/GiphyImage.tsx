/*
 * Shows an animated image with its source badge, scaled down to fit a card but never enlarged. The
 * address and size come from the chosen rendition, with the attachment's own fields as fallbacks.
 * While the picture loads or after it has failed, a cover with the matching indicator lies over
 * the box, whose size stays the same.
 */
import type { ComponentType } from 'react';
import { type ImageProps, StyleSheet, View } from 'react-native';
import { FileTypes, type MessageAttachment } from '../../../clients/chat';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { useMessagesContext } from '../../root/contexts/MessagesContext';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { createStyles } from '../../theme/createStyles';
import { primitives } from '../../theme/tokens/primitives';
import { GiphyBadge } from '../../ui/badges/sourceBadges';
import { centred } from '../../ui/shapes';
import { CARD_WIDTH } from '../cardStyles';
import { GalleryImage } from '../media/GalleryImage';
import { useTilePicture } from '../media/useTilePicture';

// A picture has no size of its own in the toolkit: without one it would not show at all.
const UNKNOWN_SIZE = { height: 192, width: CARD_WIDTH };
/**
 * Bounds tall pictures, which the card's width alone would let grow without limit.
 */
const MAX_HEIGHT = 2 * CARD_WIDTH;

export interface GiphyImageProps {
  attachment: MessageAttachment;
  /** The name of the rendition; the channel's when absent. */
  giphyVersion?: string;
  /** Draws the picture in place of the registry's. */
  ImageComponent?: ComponentType<ImageProps>;
  /** It has not been sent yet. */
  preview?: boolean;
}

function pictureOf(attachment: MessageAttachment, giphyVersion: string) {
  // Other types may share the card but have no renditions, so they go straight to the attachment's
  // own fields.
  const rendition = attachment.type === FileTypes.Giphy ? attachment.giphy?.[giphyVersion] : undefined;
  // Sizes can be strings or numbers. A missing one becomes the text "undefined", which parses to
  // NaN and fails the checks below.
  const height = Number.parseFloat(`${rendition?.height ?? attachment.original_height}`);
  const width = Number.parseFloat(`${rendition?.width ?? attachment.original_width}`);
  // The smallest factor wins, and the 1 prevents enlarging. With a card 256 wide, 512 by 200 gives
  // 0.5 and so 256 by 100, while 200 by 1024 gives 0.5 through the height and so 100 by 512.
  const share = Math.min(1, CARD_WIDTH / width, MAX_HEIGHT / height);
  // NaN, zero and negative measures fail the comparisons and give the fallback size. An infinite
  // measure makes the factor 0, which the last check catches. The address uses || so that an empty
  // one also falls through to the next.
  return {
    size:
      height > 0 && width > 0 && share > 0 ? { height: height * share, width: width * share } : UNKNOWN_SIZE,
    uri: rendition?.url || attachment.image_url || attachment.thumb_url || '',
  };
}

/** An animated image with its badge, in the size of its rendition as far as a card allows. */
export function GiphyImage({ attachment, giphyVersion, ImageComponent, preview }: GiphyImageProps) {
  const styles = useStyles();
  const { ImageLoadingFailedIndicator, ImageLoadingIndicator } = useComponentsContext();
  const { t } = useTranslationContext();
  const ofChannel = useMessagesContext();
  const { size, uri } = pictureOf(attachment, giphyVersion ?? ofChannel.giphyVersion);
  const { hasFailed, isLoading, onError, onLoad, onReloadImage } = useTilePicture(uri);
  // This return has to stay below the hooks, which must run in the same order on each render.
  if (!uri) return null;

  return (
    <View style={[size, styles.picture]}>
      {hasFailed ? null : (
        <GalleryImage
          accessibilityLabel={
            preview
              ? t('attachment.giphy.preview.accessibilityLabel', 'Giphy Attachment Preview Image')
              : t('attachment.giphy.image.accessibilityLabel', 'Giphy Attachment Image')
          }
          ImageComponent={ImageComponent}
          onError={onError}
          onLoad={onLoad}
          resizeMode="contain"
          uri={uri}
        />
      )}
      {(hasFailed || isLoading) && (
        <View style={styles.cover}>
          {hasFailed ? (
            <ImageLoadingFailedIndicator onReloadImage={onReloadImage} />
          ) : (
            <ImageLoadingIndicator />
          )}
        </View>
      )}
      <View style={styles.badge}>
        <GiphyBadge />
      </View>
    </View>
  );
}

GiphyImage.displayName = 'GiphyImage';

/**
 * The cover takes no touches itself, only its children do, so the reload control works while other
 * presses pass through. The badge takes none at all.
 */
const useStyles = createStyles(({ messageItemView: { giphy } }) => ({
  badge: {
    bottom: primitives.spacingXs,
    pointerEvents: 'none',
    position: 'absolute',
    start: primitives.spacingXs,
    ...giphy.giphyMask,
  },
  cover: {
    ...StyleSheet.absoluteFill,
    ...centred,
    pointerEvents: 'box-none',
    ...giphy.imageIndicatorContainer,
  },
  picture: { alignSelf: 'center', maxWidth: '100%', ...giphy.giphy },
}));
