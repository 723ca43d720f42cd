import { memo, useMemo } from 'react';
import { View, type ViewStyle } from 'react-native';
import { FileTypes } from '../../../../clients/chat';
import { MARGIN, MAX_ZOOM, type Zoom } from '../geometry';
import { useImageGalleryState } from '../ImageGalleryContext';
import type { ImageGalleryState } from '../ImageGalleryStateStore';
import { AnimatedGalleryImage } from './AnimatedGalleryImage';
import { AnimatedGalleryVideo } from './AnimatedGalleryVideo';

const MOUNTED_WITHIN = 4;

const selectSlides = ({ assets, currentIndex }: ImageGalleryState) => ({ assets, currentIndex });

interface GalleryPagerProps extends Zoom {
  fullWindowHeight: number;
  fullWindowWidth: number;
  /** The theme's style for every slide. */
  slide?: ViewStyle;
}

/** The slides around the current one. A spacer stands for those before them. */
export const GalleryPager = memo(function GalleryPager({
  fullWindowHeight: height,
  fullWindowWidth: width,
  slide,
  ...zoom
}: GalleryPagerProps) {
  const { assets, currentIndex } = useImageGalleryState(selectSlides);
  const first = Math.max(0, currentIndex - MOUNTED_WITHIN);
  const style = useMemo(
    () => [{ height: MAX_ZOOM * height, marginRight: MARGIN, width: MAX_ZOOM * width }, slide],
    [height, slide, width],
  );

  return (
    <>
      {first > 0 && <View style={{ width: first * (MAX_ZOOM * width + MARGIN) }} />}
      {assets.slice(first, currentIndex + MOUNTED_WITHIN + 1).map((photo, position) => {
        const props = { ...zoom, index: first + position, photo, screenHeight: height, style };
        return photo.type === FileTypes.Video ? (
          <AnimatedGalleryVideo key={photo.id} {...props} attachmentId={photo.id} />
        ) : (
          <AnimatedGalleryImage
            key={photo.id}
            {...props}
            accessibilityLabel="Image Item"
            screenWidth={width}
          />
        );
      })}
    </>
  );
});
