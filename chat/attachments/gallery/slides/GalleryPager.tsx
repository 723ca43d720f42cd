/*
 * Mounts the slides near the current one in a strip and picks a video or an image slide by each
 * asset's type. After opening or a far jump a single slide is rendered first, and a deferred
 * render then widens the range. The leading spacer takes the layout width of the slides left out,
 * so mounted slides keep the place their index implies.
 */
import { memo, useDeferredValue, useMemo } from 'react';
import { View, type ViewStyle } from 'react-native';
import { FileTypes } from '../../../../clients/chat';
import { MARGIN, MAX_ZOOM, type Zoom } from '../geometry';
import { useImageGalleryState } from '../ImageGalleryContext';
import type { ImageGalleryState } from '../ImageGalleryStateStore';
import { AnimatedGalleryImage } from './AnimatedGalleryImage';
import { AnimatedGalleryVideo } from './AnimatedGalleryVideo';

const MOUNTED_WITHIN = 4;

const selectSlides = ({ assets, currentIndex }: ImageGalleryState) => ({ assets, currentIndex });

/** Only the current slide is needed at once. The others follow when it has been painted, and in slices. */
function useMountedRange(currentIndex: number) {
  // Negative infinity on the first render is too far from any index, so opening the gallery mounts
  // one slide.
  const earlier = useDeferredValue(currentIndex, Number.NEGATIVE_INFINITY);
  // After a swipe from 6 to 7 the range is still 2 to 10, which holds slide 7 already. A jump from
  // 6 to 20 falls back to slide 20 alone until the deferred value catches up.
  return Math.abs(earlier - currentIndex) <= MOUNTED_WITHIN
    ? { first: Math.max(0, earlier - MOUNTED_WITHIN), last: earlier + MOUNTED_WITHIN }
    : { first: currentIndex, last: currentIndex };
}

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
  const { first, last } = useMountedRange(currentIndex);
  const style = useMemo(
    () => [{ height: MAX_ZOOM * height, marginRight: MARGIN, width: MAX_ZOOM * width }, slide],
    [height, slide, width],
  );

  return (
    <>
      {first > 0 && (
        <View style={{ width: first * (MAX_ZOOM * width + MARGIN) }} testID="gallery-pager-leading-spacer" />
      )}
      {assets.slice(first, last + 1).map((photo, position) => {
        // The index counts from the start of all assets, not of the slice, because slides compute
        // their offset from it.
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
