import type { PropsWithChildren } from 'react';
import { type ImageProps, type StyleProp, View, type ViewStyle } from 'react-native';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { GalleryImage } from './GalleryImage';
import { useTilePicture } from './useTilePicture';

export interface LoadableGalleryImageProps
  extends PropsWithChildren<Pick<ImageProps, 'accessibilityLabel' | 'resizeMode'>> {
  containerStyle?: StyleProp<ViewStyle>;
  imageStyle?: ImageProps['style'];
  localId?: string;
  uri?: string;
}

/** A picture with all that may cover it: its children, the shimmer, the upload's ring, or the offer to reload. */
export function LoadableGalleryImage({
  children,
  containerStyle,
  imageStyle,
  localId,
  uri = '',
  ...image
}: LoadableGalleryImageProps) {
  const { AttachmentUploadIndicator, ImageLoadingFailedIndicator, ImageLoadingIndicator } =
    useComponentsContext();
  const { hasFailed, isLoading, onError, onLoad, onReloadImage, onStandInError, standIn } =
    useTilePicture(uri);

  if (hasFailed && !standIn) {
    return (
      <View style={containerStyle}>
        <ImageLoadingFailedIndicator onReloadImage={onReloadImage} />
      </View>
    );
  }
  return (
    <View style={containerStyle}>
      {/* Keyed by address, so that the view that showed the local file lives on as the stand-in. */}
      {standIn ? (
        <GalleryImage
          {...image}
          aria-hidden
          key={standIn}
          onError={onStandInError}
          style={imageStyle}
          uri={standIn}
        />
      ) : null}
      {uri && !hasFailed ? (
        <GalleryImage {...image} key={uri} onError={onError} onLoad={onLoad} style={imageStyle} uri={uri} />
      ) : null}
      {children}
      {isLoading ? <ImageLoadingIndicator /> : null}
      {localId ? <AttachmentUploadIndicator localId={localId} sourceUrl={uri} variant="overlay" /> : null}
    </View>
  );
}
