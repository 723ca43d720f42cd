/*
 * Draws the bar at the bottom of the gallery: sharing, the position, the button for the grid and,
 * for a video, its controls. The outer component only passes its props to a memoized one, which
 * picks from the store whether there is an asset and which video it is. Position subscribes to the
 * index by itself, so the counter can change while the rest of the bar stays as it is.
 * useBarMotion turns the opacity and visibility given by the gallery into the bar's movement.
 */
import { memo } from 'react';
import { ActivityIndicator, Text, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { FileTypes } from '../../../../clients/chat';
import { useComponentsContext } from '../../../root/components/ComponentsContext';
import { useTranslationContext } from '../../../root/i18n/TranslationContext';
import { createStyles } from '../../../theme/createStyles';
import { useTheme } from '../../../theme/ThemeContext';
import { primitives } from '../../../theme/tokens/primitives';
import { buttonSizes } from '../../../ui/button/buttonSizes';
import { centred } from '../../../ui/shapes';
import { strongText } from '../../../ui/textStyles';
import { useHorizontalInsets } from '../../../ui/useHorizontalInsets';
import { selectCurrent, useImageGalleryState } from '../ImageGalleryContext';
import type { ImageGalleryState } from '../ImageGalleryStateStore';
import { canShare, useShareAsset } from '../useShareAsset';
import { BarButton, type GalleryBarProps, useBarMotion } from './bar';

export interface ImageGalleryFooterProps extends GalleryBarProps {
  accessibilityLabel?: string;
  openGridView: () => void;
}

/**
 * The sharing state comes from the footer, which calls useShareAsset once and spreads the result
 * here.
 */
function ShareButton({ savingInProgress, share }: ReturnType<typeof useShareAsset>) {
  const styles = useStyles();
  const { semantics } = useTheme().theme;
  const { icons } = useComponentsContext();
  // Where sharing is not possible, an empty view of a button's size holds the place, so the
  // position stays in the middle. The spinner below takes the same size for the same reason.
  if (!canShare()) return <View style={buttonSizes.md} />;
  return savingInProgress ? (
    <View style={styles.saving}>
      <ActivityIndicator aria-hidden color={semantics.textSecondary} size="small" />
    </View>
  ) : (
    <BarButton
      accessibilityLabelKey="imageGallery.footer.share.accessibilityLabel"
      LeadingIcon={icons.Share}
      onPress={share}
      testID="image-gallery-share-button"
    />
  );
}

/**
 * The stored index counts from 0 and the text from 1: index 2 among 12 assets reads "3 of 12".
 */
function Position() {
  const styles = useStyles();
  const { t } = useTranslationContext();
  const { count, index } = useImageGalleryState(selectCurrent);
  return (
    <View accessibilityLabel="Center element" role="group" style={styles.centre}>
      <Text style={styles.position}>
        {t('imageGallery.footer.position.text', '{{ index }} of {{ photoLength }}', {
          index: index + 1,
          photoLength: count,
        })}
      </Text>
    </View>
  );
}

// Paging from one picture to the next redraws the position alone.
function selectKind({ assets, currentIndex }: ImageGalleryState) {
  // Two pictures in a row give equal results here, true and undefined, while each video gives its
  // own id. In an empty gallery the asset is undefined and hasAsset is false.
  const asset = assets[currentIndex];
  return { hasAsset: Boolean(asset), videoId: asset?.type === FileTypes.Video ? asset.id : undefined };
}

export const ImageGalleryFooterWithContext = memo(function ImageGalleryFooterWithContext({
  accessibilityLabel,
  openGridView,
  ...bar
}: ImageGalleryFooterProps) {
  const styles = useStyles();
  const { ImageGalleryVideoControls, icons } = useComponentsContext();
  const { hasAsset, videoId } = useImageGalleryState(selectKind);
  const { motion, onLayout } = useBarMotion(bar, 'bottom');
  const insets = { ...useHorizontalInsets(), paddingBottom: useSafeAreaInsets().bottom };
  const sharing = useShareAsset();
  // This return has to stay below the hooks, which must run on every draw, even when the gallery
  // has just been emptied.
  if (!hasAsset) return null;

  // The layout is measured on the wrapper, which does not move, while the motion applies to the
  // view inside it. Keyed by the video's id, the controls are mounted anew for each video and
  // carry no state over from the last one.
  return (
    <View accessibilityLabel={accessibilityLabel} onLayout={onLayout} role="group" style={styles.wrapper}>
      <Animated.View style={[insets, styles.container, motion]}>
        {videoId && ImageGalleryVideoControls ? (
          <ImageGalleryVideoControls attachmentId={videoId} key={videoId} />
        ) : null}
        <View style={styles.row}>
          <ShareButton {...sharing} />
          <Position />
          <BarButton
            accessibilityLabelKey="imageGallery.footer.grid.accessibilityLabel"
            LeadingIcon={icons.ImageGrid}
            onPress={openGridView}
            testID="image-gallery-grid-button"
          />
        </View>
      </Animated.View>
    </View>
  );
});

/** Sharing, the position, the way to the grid and a video's controls. */
export function ImageGalleryFooter(props: ImageGalleryFooterProps) {
  return <ImageGalleryFooterWithContext {...props} />;
}

ImageGalleryFooter.displayName = 'ImageGalleryFooter{imageGallery{footer}}';

/**
 * The wrapper lets touches through where none of its children lies, so they reach the slides
 * behind. The centre takes all the width that the two side buttons leave. Theme values are spread
 * last in each style and override what stands before them.
 */
const useStyles = createStyles(({ imageGallery: { footer }, semantics }) => ({
  centre: { ...centred, flex: 1, ...footer.centerContainer },
  container: {
    backgroundColor: semantics.backgroundCoreElevation1,
    borderTopColor: semantics.borderCoreSubtle,
    borderTopWidth: 1,
    ...footer.container,
  },
  position: { ...strongText, color: semantics.textPrimary, ...footer.imageCountText },
  row: {
    alignItems: 'center',
    flexDirection: 'row',
    justifyContent: 'space-between',
    padding: primitives.spacingXs,
    ...footer.innerContainer,
  },
  saving: { ...centred, ...buttonSizes.md, ...footer.activityIndicatorContainer },
  wrapper: {
    bottom: 0,
    left: 0,
    pointerEvents: 'box-none',
    position: 'absolute',
    right: 0,
    ...footer.wrapper,
  },
}));
