/*
 * Draws one tile of the gallery and decides what a press on it opens. The tile's type selects a
 * video still or a loadable picture, both in the same rounded frame, and a count of further media
 * may lie over it. A press fills the image gallery's store and then shows the overlay, unless the
 * tile has no address or is a video without a player. Handlers in `overrides` go to the pressable
 * along with this default.
 */
import { useRef } from 'react';
import { StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { FileTypes, type Message } from '../../../clients/chat';
import { useA11yLabel } from '../../root/accessibility/useA11yLabel';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { useChannelContext } from '../../root/contexts/ChannelContext';
import type { OverlayContextValue } from '../../root/contexts/OverlayContext';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { isVideoPlayerAvailable } from '../../root/native/NativeHandlers';
import { openUrlSafely } from '../../root/openUrlSafely';
import { createStyles } from '../../theme/createStyles';
import { useTheme } from '../../theme/ThemeContext';
import { primitives } from '../../theme/tokens/primitives';
import { centred } from '../../ui/shapes';
import { AttachmentPressable, type AttachmentPressProps } from '../AttachmentPressable';
import { useSideStyles } from '../cardStyles';
import { useImageGalleryContext } from '../gallery/ImageGalleryContext';
import type { GalleryTile } from './buildGallery';
import { LoadableGalleryImage } from './LoadableGalleryImage';

interface GalleryThumbnailProps extends Pick<OverlayContextValue, 'setOverlay'> {
  borderRadius: ViewStyle;
  message: Message;
  /** How many media got no tile. */
  moreCount: number;
  overrides: AttachmentPressProps;
  testID: string;
  /**
   * Comes from `buildGallery`: `url` is what a press opens, and for a video `thumb_url` is the
   * still to draw.
   */
  thumbnail: GalleryTile;
}

export function GalleryThumbnail({
  borderRadius,
  message,
  moreCount,
  overrides,
  setOverlay,
  testID,
  thumbnail,
}: GalleryThumbnailProps) {
  const { flex, localId, resizeMode, thumb_url, type, url } = thumbnail;
  const styles = useStyles();
  // A radius set in the theme replaces the one worked out from the tile's place in the block.
  const { image, imageBorderRadius = borderRadius } = useTheme().theme.messageItemView.gallery;
  const { AttachmentUploadIndicator, VideoThumbnail } = useComponentsContext();
  // Picture and video share this frame, whose hidden overflow cuts them off at the rounded
  // corners.
  const frame = [styles.frame, useSideStyles().surface, imageBorderRadius];
  const isVideo = type === FileTypes.Video;
  const label = useA11yLabel(`attachment.gallery.${isVideo ? 'video' : 'image'}.accessibilityLabel`);
  const hint = useA11yLabel('attachment.gallery.doubleTapToOpen.accessibilityLabel');
  const { t } = useTranslationContext();
  // The count is zero or negative when every item has a tile, for example 2 − 4 = −2, and then no
  // text is made. A count of 3 reads "+3".
  const more =
    moreCount > 0 ? t('attachment.gallery.moreImages.label', '+{{count}}', { count: moreCount }) : undefined;
  const { channel } = useChannelContext();
  const { imageGalleryStateStore } = useImageGalleryContext();
  // Handed to the image gallery as the element that asked for it to open.
  const tile = useRef<View>(null);

  function open() {
    // A tile may have no address yet, and then a press does nothing.
    if (!url) return;
    // Asked at the press and not while drawing. The early return keeps the overlay closed when the
    // video opens outside the app.
    if (isVideo && !isVideoPlayerAvailable()) return openUrlSafely(url);
    // The store is filled before the overlay is shown, so that the gallery has its message and
    // selected item when it appears.
    imageGalleryStateStore.openImageGallery({
      channel,
      messages: [message],
      requesterNode: tile.current,
      selectedAttachmentUrl: url,
    });
    setOverlay('gallery');
  }

  // A video without a still gets its upload indicator here, because `VideoThumbnail` then draws an
  // empty frame. With a still the indicator comes from the `LoadableGalleryImage` inside it, and a
  // second one would lie on top.
  return (
    <AttachmentPressable
      accessibilityHint={hint}
      // The label is read out in place of the tile's own text.
      accessibilityLabel={label && more ? `${label} ${more}` : label}
      additionalInfo={{ thumbnail }}
      defaultHandler={open}
      emitter="gallery"
      overrides={overrides}
      ref={tile}
      style={[{ flex }, styles.tile]}
      testID={testID}
    >
      {isVideo ? (
        <VideoThumbnail localId={localId} style={[frame, image]} thumb_url={thumb_url} />
      ) : (
        <LoadableGalleryImage
          containerStyle={frame}
          imageStyle={image}
          localId={localId}
          resizeMode={resizeMode}
          uri={url}
        />
      )}
      {isVideo && !thumb_url ? (
        <AttachmentUploadIndicator localId={localId} sourceUrl={url} variant="overlay" />
      ) : null}
      {more ? (
        <View style={[borderRadius, styles.more]}>
          <Text style={styles.moreText}>{more}</Text>
        </View>
      ) : null}
    </AttachmentPressable>
  );
}

/**
 * `more` covers the whole tile but takes no pointer events, so a press on the count still opens
 * the tile. The theme's entries come last and win.
 */
const useStyles = createStyles(({ messageItemView: { gallery }, semantics }) => ({
  frame: { flex: 1, overflow: 'hidden' },
  more: {
    ...StyleSheet.absoluteFill,
    ...centred,
    backgroundColor: semantics.backgroundCoreOverlayDark,
    pointerEvents: 'none',
    ...gallery.moreImagesContainer,
  },
  moreText: {
    color: semantics.textOnAccent,
    fontSize: 24,
    fontWeight: primitives.typographyFontWeightSemiBold,
    lineHeight: 24,
    ...gallery.moreImagesText,
  },
  tile: { ...gallery.imageContainer },
}));
