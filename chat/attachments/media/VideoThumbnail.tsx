/*
 * Draws a video's still with a play badge over it, leaving loading, failure and upload state to
 * `LoadableGalleryImage`. Without a still just the empty frame is left, which keeps the tile's
 * place.
 */
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { createStyles } from '../../theme/createStyles';
import { VideoPlayIndicator } from '../../ui/badges/VideoPlayIndicator';
import { centred } from '../../ui/shapes';
import { LoadableGalleryImage, type LoadableGalleryImageProps } from './LoadableGalleryImage';

export interface VideoThumbnailProps extends Pick<LoadableGalleryImageProps, 'imageStyle' | 'localId'> {
  style?: StyleProp<ViewStyle>;
  thumb_url?: string;
}

export function VideoThumbnail({ style, thumb_url, ...image }: VideoThumbnailProps) {
  const styles = useStyles();
  const { t } = useTranslationContext();
  // The badge is a child of the loadable picture, so it goes away when the still fails and the
  // offer to reload takes its place.
  return (
    <View style={[styles.container, style]}>
      {thumb_url ? (
        <LoadableGalleryImage
          {...image}
          accessibilityLabel={t('attachment.video.accessibilityLabel', 'Video Thumbnail')}
          containerStyle={styles.still}
          uri={thumb_url}
        >
          <VideoPlayIndicator size="md" />
        </LoadableGalleryImage>
      ) : null}
    </View>
  );
}

/**
 * The still lies absolutely in the container, so its own size cannot change the tile's. Centring
 * it as well puts the badge in the middle.
 */
const useStyles = createStyles(({ messageItemView }) => ({
  container: { ...centred, flex: 1, overflow: 'hidden', ...messageItemView.videoThumbnail.container },
  still: { ...StyleSheet.absoluteFill, ...centred },
}));
