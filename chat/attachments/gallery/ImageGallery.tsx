/*
 * Draws the gallery as a full-window dialog with a fading background, a strip of slides moved by
 * gestures, a header, a footer and a sheet that holds the grid of tiles. ImageGallery gathers what
 * the contexts provide, joins it with its props and hands the result to ImageGalleryWithContext,
 * which holds the focus, closes the gallery once it is emptied and knows whether the sheet is
 * open. Inside it, Screen makes one set of shared values: the gestures receive them in Slides, and
 * the background and both bars take their opacity from them. Which asset is on show lives in the
 * store, not here, so keyboard, screen reader and grid all page by writing its currentIndex.
 */
import { type ComponentType, useCallback, useEffect, useMemo, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Gesture, GestureDetector } from 'react-native-gesture-handler';
import Animated, {
  Easing,
  type SharedValue,
  useAnimatedStyle,
  useDerivedValue,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import {
  aimedPresses,
  coverWindow,
  holdPager,
  keyboard,
  pagerLayer,
  pagerStrip,
  screenReader,
  useContentFrame,
  useRenewal,
} from '../../../platform';
import { useAccessibilityContext } from '../../root/accessibility/AccessibilityContext';
import { useA11yLabel } from '../../root/accessibility/useA11yLabel';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { useOverlayContext } from '../../root/contexts/OverlayContext';
import { withInputs } from '../../root/contexts/withInputs';
import { coverScreens } from '../../root/readerPresence';
import { createStyles } from '../../theme/createStyles';
import { useTheme } from '../../theme/ThemeContext';
import { BottomSheetModal } from '../../ui/bottom-sheet/BottomSheetModal';
import type { ImageGalleryFooterProps } from './bars/ImageGalleryFooter';
import type { ImageGalleryHeaderProps } from './bars/ImageGalleryHeader';
import { fadeOf, stripOffset } from './geometry';
import { useImageGalleryGestures } from './gestures/useImageGalleryGestures';
import { ImageGalleryA11yProbe } from './ImageGalleryA11yProbe';
import { useImageGalleryContext } from './ImageGalleryContext';
import type { ImageGalleryGridProps } from './ImageGalleryGrid';
import { GalleryPager } from './slides/GalleryPager';
import { useCurrentImageHeight } from './useCurrentImageHeight';

/**
 * The gallery comes up within a quarter of a second, quick at first and slowing towards the end.
 */
const OPENING = { duration: 250, easing: Easing.bezier(0, 0, 0.58, 1) };
const GRID_HEIGHT = 350;

/**
 * Header, footer and grid may each be null or undefined, and that part is then left out.
 * overlayOpacity has no default at this level, so a caller must bring it.
 */
export interface ImageGalleryWithContextProps {
  ImageGalleryFooter?: ComponentType<ImageGalleryFooterProps> | null;
  ImageGalleryGrid?: ComponentType<ImageGalleryGridProps> | null;
  ImageGalleryHeader?: ComponentType<ImageGalleryHeaderProps> | null;
  numberOfImageGalleryGridColumns?: number;
  overlayOpacity: SharedValue<number>;
}

export type ImageGalleryProps = Partial<ImageGalleryWithContextProps>;

/** The values that the gestures write and the views follow. */
function useMotion(overlayOpacity: SharedValue<number>) {
  const { imageGalleryStateStore } = useImageGalleryContext();
  // The size is read on every draw, unlike the shared values below. The hooks inside the argument
  // of useState also run on every draw, because an argument is evaluated each time, and that keeps
  // their order constant. A lazy initializer would call them on the first draw only and break the
  // rules of hooks.
  const { height: screenHeight, width: screenWidth } = useContentFrame();
  // Shared values keep their identity, so those of the first draw serve for good.
  const [values] = useState({
    currentImageHeight: useCurrentImageHeight({
      fullWindowHeight: screenHeight,
      fullWindowWidth: screenWidth,
      imageGalleryStateStore,
    }),
    headerFooterVisible: useSharedValue(1),
    offsetScale: useSharedValue(1),
    scale: useSharedValue(1),
    translateX: useSharedValue(0),
    translateY: useSharedValue(0),
    translationX: useSharedValue(stripOffset(imageGalleryStateStore.currentIndex, screenWidth)),
  });
  // The object changes only with the size or the opacity value, so a redraw for another reason
  // hands the same motion to Slides and its gestures.
  return useMemo(
    () => ({ ...values, overlayOpacity, screenHeight, screenWidth }),
    [overlayOpacity, screenHeight, screenWidth, values],
  );
}

function Slides({ motion }: { motion: ReturnType<typeof useMotion> }) {
  const { offsetScale, scale, screenHeight, screenWidth, translateX, translateY, translationX } = motion;
  const styles = useStyles();
  const { slide } = useTheme().theme.imageGallery;
  const { doubleTap, pan, pinch, singleTap } = useImageGalleryGestures(motion);
  // A single tap counts only once the double tap has failed, otherwise the first tap of a pair
  // would already act. Pinch and pan run beside the taps and each other, so two fingers can zoom
  // and move at once.
  const gesture = useMemo(
    () => Gesture.Simultaneous(Gesture.Exclusive(doubleTap, singleTap), pinch, pan),
    [doubleTap, pan, pinch, singleTap],
  );
  // Moves the whole strip sideways from page to page. Zooming and moving a single picture is left
  // to GalleryPager, which gets scale, translateX and translateY. The comparison is exact: the
  // resting layer returns only when scale is 1 again, not merely close to it.
  const offset = useAnimatedStyle(() => ({
    ...(scale.get() === 1 ? pagerLayer.resting : pagerLayer.zoomed),
    transform: [{ translateX: translationX.get() }],
  }));

  // The outer view stands still and takes the touches over the full area while the strip moves
  // inside it. collapsable={false} keeps the native view from being flattened away, and the
  // detector needs that view to attach to.
  return (
    <GestureDetector gesture={gesture}>
      <View collapsable={false} style={styles.gestureArea} testID="image-gallery-slides">
        <Animated.View style={[styles.strip, offset]} testID="image-gallery-pager">
          <GalleryPager
            fullWindowHeight={screenHeight}
            fullWindowWidth={screenWidth}
            offsetScale={offsetScale}
            scale={scale}
            slide={slide}
            translateX={translateX}
            translateY={translateY}
          />
        </Animated.View>
      </View>
    </GestureDetector>
  );
}

/**
 * Has to be drawn inside the SafeAreaProvider below, so that hooks such as the footer's
 * useSafeAreaInsets read the figures measured there.
 */
function Screen({
  ImageGalleryFooter: Footer,
  ImageGalleryHeader: Header,
  openGridView,
  overlayOpacity,
}: ImageGalleryWithContextProps & { openGridView: () => void }) {
  const styles = useStyles();
  const { enabled: isAccessible } = useAccessibilityContext();
  const motion = useMotion(overlayOpacity);
  const { currentImageHeight, headerFooterVisible, scale, screenHeight, translateY } = motion;

  const screenTranslateY = useSharedValue(screenHeight);
  // The screen starts one full height down and slides to 0: on a window 800 high, from 800 to 0.
  // The shared value keeps its identity, so this runs on mounting and not again on a resize.
  useEffect(() => screenTranslateY.set(withTiming(0, OPENING)), [screenTranslateY]);
  const rising = useAnimatedStyle(() => ({ transform: [{ translateY: screenTranslateY.get() }] }));
  // fadeOf gets the height of the picture as drawn: 400 at a scale of 2 counts as 800. Background,
  // header and footer share this one result and therefore fade together.
  const headerFooterOpacity = useDerivedValue(() =>
    fadeOf(currentImageHeight.get() * scale.get(), translateY.get(), screenHeight),
  );
  // The animated style is made here, outside the condition below, because a hook must run on every
  // draw whichever background is chosen.
  const background = [styles.background, useAnimatedStyle(() => ({ opacity: headerFooterOpacity.get() }))];

  // Later siblings lie over earlier ones, so the order matters: background, slides, then the bars.
  // With accessibility enabled the probe takes the place of the plain background and wears the
  // same style, so the look does not change.
  return (
    <Animated.View style={[StyleSheet.absoluteFill, rising]}>
      {isAccessible ? (
        <ImageGalleryA11yProbe containerBackground={background} />
      ) : (
        <Animated.View style={background} />
      )}
      <Slides motion={motion} />
      {Header && <Header opacity={headerFooterOpacity} visible={headerFooterVisible} />}
      {Footer && (
        <Footer
          accessibilityLabel="Image Gallery Footer"
          opacity={headerFooterOpacity}
          openGridView={openGridView}
          visible={headerFooterVisible}
        />
      )}
    </Animated.View>
  );
}

/** Takes the keyboard while the gallery is shown, and gives the focus back to what opened it. */
function useHeldFocus() {
  const { imageGalleryStateStore: store } = useImageGalleryContext();
  const cover = useRef<View>(null);
  // The node is kept from the first draw, because the cleanup below sets the store's field to
  // null.
  const [requesterNode] = useState(store.requesterNode);
  useEffect(() => {
    keyboard.dismiss();
    // The step is added without a check, as the store limits the index. With 5 assets, a step of 1
    // from index 4 asks for 5 and stays at 4.
    const turnPage = (step: number) => {
      store.currentIndex += step;
    };
    const release = cover.current && holdPager(cover.current, turnPage);
    // On closing, the pager is let go first. The store then drops its reference to the node, and
    // the focus goes back if a requester was given.
    return () => {
      release?.();
      store.requesterNode = null;
      if (requesterNode) screenReader.focus(requesterNode);
    };
  }, [requesterNode, store]);
  return cover;
}

/** When all that it showed has been deleted, the gallery closes. */
function useClosingWhenEmptied() {
  const { state } = useImageGalleryContext().imageGalleryStateStore;
  const { setOverlay } = useOverlayContext();
  // The channel tells a gallery that lost its assets from one that is not filled: clear()
  // publishes a state without a channel and must not touch the overlay. When messages are deleted,
  // the store keeps the channel and publishes an empty list, and that closes the gallery.
  useEffect(
    () => state.subscribe(({ assets, channel }) => channel && assets.length === 0 && setOverlay('none')),
    [setOverlay, state],
  );
}

export function ImageGalleryWithContext(props: ImageGalleryWithContextProps) {
  const { ImageGalleryGrid: Grid, numberOfImageGalleryGridColumns } = props;
  const styles = useStyles();
  const label = useA11yLabel('imageGallery.dialog.accessibilityLabel');
  const [isGridOpen, setGridOpen] = useState(false);
  const openGridView = useCallback(() => setGridOpen(true), []);
  // Its identity must stay the same, because the grid builds its items anew whenever this function
  // changes.
  const closeGridView = useCallback(() => setGridOpen(false), []);
  const cover = useHeldFocus();
  useClosingWhenEmptied();
  // coverScreens itself is the effect: it runs once on mounting, and a function it returns is run
  // on unmounting.
  useEffect(coverScreens, []);
  useRenewal();

  // The ref gives useHeldFocus the native view to hold. The sheet is a sibling of Screen, so the
  // opening slide does not move it.
  return (
    <View
      {...aimedPresses}
      aria-label={label}
      aria-modal
      ref={cover}
      role="dialog"
      style={styles.cover}
      testID="image-gallery"
    >
      {/* An app's frame may have taken the insets already: this one measures what is left of them, and the size. */}
      <SafeAreaProvider>
        <Screen {...props} openGridView={openGridView} />
      </SafeAreaProvider>
      <BottomSheetModal
        accessibilityLabelKey="imageGallery.grid.accessibilityLabel"
        height={GRID_HEIGHT}
        onClose={closeGridView}
        visible={isGridOpen}
      >
        {Grid && (
          <Grid
            closeGridView={closeGridView}
            numberOfImageGalleryGridColumns={numberOfImageGalleryGridColumns}
          />
        )}
      </BottomSheetModal>
    </View>
  );
}

/** The pictures and videos of the gallery's store, full screen. */
export function ImageGallery(props: ImageGalleryProps) {
  const { ImageGalleryFooter, ImageGalleryGrid, ImageGalleryHeader } = useComponentsContext();
  const { numberOfImageGalleryGridColumns } = useImageGalleryContext();
  const { overlayOpacity } = useOverlayContext();
  // The contexts supply a full set of values, which is why the props of ImageGallery can all be
  // optional. withInputs joins the two.
  const given: ImageGalleryWithContextProps = {
    ImageGalleryFooter,
    ImageGalleryGrid,
    ImageGalleryHeader,
    numberOfImageGalleryGridColumns,
    overlayOpacity,
  };
  return <ImageGalleryWithContext {...withInputs(given, props)} />;
}

ImageGallery.displayName = 'ImageGallery{imageGallery}';

/**
 * The strip reaches past the window and the screen starts below it, so gestureArea and cover clip
 * what lies outside. Theme values for the strip are spread last and win over the defaults.
 */
const useStyles = createStyles(({ imageGallery, semantics }) => ({
  background: {
    ...StyleSheet.absoluteFill,
    backgroundColor: imageGallery.backgroundColor ?? semantics.backgroundCoreApp,
  },
  cover: { ...coverWindow, overflow: 'hidden' },
  gestureArea: { ...StyleSheet.absoluteFill, overflow: 'hidden' },
  strip: { ...StyleSheet.absoluteFill, ...pagerStrip, ...imageGallery.pager },
}));
