import { type PropsWithChildren, useCallback } from 'react';
import { type StyleProp, Text, View, type ViewStyle } from 'react-native';
import Animated, { useAnimatedStyle } from 'react-native-reanimated';
import { useContentFrame } from '../../../../platform';
import { useTranslationContext } from '../../../root/i18n/TranslationContext';
import { createStyles } from '../../../theme/createStyles';
import { primitives } from '../../../theme/tokens/primitives';
import { Spinner } from '../../../ui/indicators/Spinner';
import { centred } from '../../../ui/shapes';
import { bodyText } from '../../../ui/textStyles';
import { MAX_ZOOM, type Zoom } from '../geometry';
import { useImageGalleryContext, useImageGalleryState } from '../ImageGalleryContext';
import type { ImageGalleryAsset, ImageGalleryState } from '../ImageGalleryStateStore';

export interface SlideProps extends Zoom {
  accessibilityLabel?: string;
  index: number;
  photo: ImageGalleryAsset;
  screenHeight: number;
  /** The oversized layout. */
  style?: StyleProp<ViewStyle>;
}

/** Whether the current slide is at most that far from this one. */
export function useIsWithin(distance: number, index: number) {
  return useImageGalleryState(
    useCallback(
      (state: ImageGalleryState) => Math.abs(state.currentIndex - index) <= distance,
      [distance, index],
    ),
  );
}

/** Shrinks a slide to the window's size and moves it to its place in the strip. */
function useAnimatedGalleryStyle({
  index,
  offsetScale,
  scale,
  screenHeight,
  translateX,
  translateY,
}: SlideProps) {
  const { currentIndexShared } = useImageGalleryContext().imageGalleryStateStore;
  const { width } = useContentFrame();
  const xOffset = -(MAX_ZOOM - 1) * width * (0.5 + index);
  const yOffset = (-(MAX_ZOOM - 1) * screenHeight) / 2;

  return useAnimatedStyle(() => {
    const side = Math.sign(index - currentIndexShared.get());
    const zoom = scale.get();
    // Neighbours keep their distance from the edges of a zoomed picture, except while it is pinched.
    const follows = side === 0 || (zoom >= 1 && zoom === offsetScale.get());
    const x = follows ? translateX.get() + ((side * width) / 2) * (zoom - 1) : 0;
    return {
      transform: [
        { translateX: xOffset + x },
        { translateY: yOffset + (side === 0 ? translateY.get() : 0) },
        { scale: (side === 0 ? zoom : 1) / MAX_ZOOM },
      ],
    };
  });
}

export function Slide({ children, ...slide }: PropsWithChildren<SlideProps>) {
  const placement = useAnimatedGalleryStyle(slide);
  return (
    <Animated.View
      accessibilityLabel={slide.accessibilityLabel}
      role="group"
      style={[centred, slide.style, placement]}
    >
      {children}
    </Animated.View>
  );
}

/** Keeps the place of a slide that is too far away to draw anything. */
export function EmptySlide({ accessibilityLabel, style }: Pick<SlideProps, 'accessibilityLabel' | 'style'>) {
  return <View accessibilityLabel={accessibilityLabel} aria-hidden style={[style, useStyles().shrunk]} />;
}

/** A box of the window's size inside a slide, whose content shows in its usual size. */
export function TrueToSize({ children }: PropsWithChildren) {
  const { height, width } = useContentFrame();
  return <View style={[useStyles().enlarged, { height, width }]}>{children}</View>;
}

export function SlideSpinner() {
  const { t } = useTranslationContext();
  return (
    <View accessibilityLabel={t('imageGallery.loading.accessibilityLabel', 'Spinner')} role="progressbar">
      <Spinner height={40} width={40} />
    </View>
  );
}

export function SlideNotice({ children, text }: PropsWithChildren<{ text: string }>) {
  const styles = useStyles();
  return (
    <View style={styles.notice}>
      <Text style={styles.noticeText}>{text}</Text>
      {children}
    </View>
  );
}

const useStyles = createStyles(({ semantics }) => ({
  enlarged: { ...centred, position: 'absolute', transform: [{ scale: MAX_ZOOM }] },
  notice: { ...centred, gap: primitives.spacingMd, padding: primitives.spacingXl },
  noticeText: { ...bodyText, color: semantics.textSecondary, textAlign: 'center' },
  shrunk: { transform: [{ scale: 1 / MAX_ZOOM }] },
}));
