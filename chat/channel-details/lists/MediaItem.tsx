/*
 * Draws one picture or video as a square tile, with the sender's avatar on top and, for a video, a
 * badge with its length. The image is requested at the size of the tile, cropped. A press hands
 * the entry to the caller together with the tile's node; the tile opens nothing by itself.
 */
import { useRef } from 'react';
import { type HostInstance, Pressable, StyleSheet, Text, View } from 'react-native';
import { FileTypes, getDurationLabelFromDuration } from '../../../clients/chat';
import { getUrlOfImageAttachment } from '../../attachments/media/getUrlOfImageAttachment';
import { useA11yLabel } from '../../root/accessibility/useA11yLabel';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { useChatConfigContext } from '../../root/contexts/ChatConfigContext';
import { createStyles } from '../../theme/createStyles';
import { useTheme } from '../../theme/ThemeContext';
import { primitives } from '../../theme/tokens/primitives';
import { UserAvatar } from '../../ui/avatar/UserAvatar';
import { getResizedImageUrl } from '../../ui/image/getResizedImageUrl';
import { square } from '../../ui/shapes';
import { row } from '../look';
import type { AttachmentListEntry } from './entries';

export interface MediaItemPress extends AttachmentListEntry {
  /** The tile, to which the gallery gives the focus back. */
  requesterNode?: HostInstance | null;
}

/**
 * Without onPress the tile is disabled and just shows its content. The caller works out the size,
 * so the tile does not measure itself.
 */
export interface MediaItemProps extends AttachmentListEntry {
  onPress?: (press: MediaItemPress) => void;
  /** The length of a side. */
  size: number;
}

export function MediaItem({ attachment, message, onPress, size }: MediaItemProps) {
  const styles = useStyles();
  const { semantics } = useTheme().theme;
  const { ImageComponent, icons } = useComponentsContext();
  const { resizableCDNHosts } = useChatConfigContext();
  // Read when the tile is pressed and not while rendering, since it is null until the tile is
  // mounted.
  const tile = useRef<View>(null);
  // Any type other than video is treated as an image, both for the label and for leaving out the
  // badge.
  const isVideo = attachment.type === FileTypes.Video;
  const label = useA11yLabel(`attachment.gallery.${isVideo ? 'video' : 'image'}.accessibilityLabel`);
  // A thumbnail comes first, and an empty one falls through to the image's own address. When
  // neither gives an address, no image is drawn and the tile shows its background colour.
  const url = attachment.thumb_url || getUrlOfImageAttachment(attachment);

  // Width comes from size and height from aspectRatio 1, so a size of 120 gives a tile of 120 by
  // 120, and square(size) asks for an image to match. The container style comes after the width,
  // so a width set in the theme would win. The picture's label sits on the inner view, which takes
  // the role of an image only if there is a label. A video without a duration is labelled as 0.
  return (
    <Pressable
      disabled={!onPress}
      onPress={() => onPress?.({ attachment, message, requesterNode: tile.current })}
      ref={tile}
      role="button"
      style={[{ width: size }, styles.container]}
      testID={`media-item-${message.id}`}
    >
      {/* The button has no label of its own, which would hide the sender and the length from a screen reader. */}
      <View aria-label={label} role={label ? 'img' : undefined} style={StyleSheet.absoluteFill}>
        {url ? (
          <ImageComponent
            aria-hidden
            source={{ uri: getResizedImageUrl({ ...square(size), resizableCDNHosts, resize: 'crop', url }) }}
            style={styles.thumbnail}
            testID="media-item-thumbnail"
          />
        ) : null}
      </View>
      {message.user && (
        <View style={styles.avatar}>
          <UserAvatar size="sm" user={message.user} />
        </View>
      )}
      {isVideo && (
        <View style={styles.videoBadge}>
          <icons.Recorder fill={semantics.badgeTextOnInverse} size={12} />
          <Text style={styles.videoBadgeText}>
            {getDurationLabelFromDuration(attachment.custom?.duration ?? 0)}
          </Text>
        </View>
      )}
    </Pressable>
  );
}

MediaItem.displayName = 'MediaItem{mediaItem}';

/**
 * Avatar and badge are placed with start instead of left, so they change sides in a right-to-left
 * layout. One sits at the top and the other at the bottom, which keeps them apart, and overflow
 * hidden cuts the image to the rounded corners.
 */
const useStyles = createStyles(({ channelDetails: { mediaItem }, semantics }) => ({
  container: {
    aspectRatio: 1,
    backgroundColor: semantics.backgroundCoreSurfaceStrong,
    borderRadius: primitives.radiusXxs,
    overflow: 'hidden',
    ...mediaItem.container,
  },
  thumbnail: { ...StyleSheet.absoluteFill, ...mediaItem.thumbnail },
  avatar: {
    position: 'absolute',
    start: primitives.spacingXs,
    top: primitives.spacingXs,
    ...mediaItem.avatar,
  },
  videoBadge: {
    ...row,
    backgroundColor: semantics.badgeBgInverse,
    borderRadius: primitives.radiusMax,
    bottom: primitives.spacingXs,
    gap: primitives.spacingXxs,
    paddingHorizontal: primitives.spacingXs,
    paddingVertical: primitives.spacingXxs,
    position: 'absolute',
    start: primitives.spacingXs,
    ...mediaItem.videoBadge,
  },
  videoBadgeText: {
    color: semantics.badgeTextOnInverse,
    fontSize: primitives.typographyFontSizeXxs,
    fontWeight: primitives.typographyFontWeightBold,
    ...mediaItem.videoBadgeText,
  },
}));
