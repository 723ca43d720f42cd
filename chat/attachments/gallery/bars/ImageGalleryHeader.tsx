/*
 * Draws the bar at the top of the full-screen gallery, with a button that leaves the gallery and,
 * beside it, the sender and time of the current asset. The assets and the current index come from
 * the gallery's state, while the bar's fading and sliding follow the shared values in its props.
 * Pressing the button only sets the overlay to 'none'; the gallery is then no longer drawn, and
 * the store is emptied as the header goes.
 */
import { Text, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useComponentsContext } from '../../../root/components/ComponentsContext';
import { useOverlayContext } from '../../../root/contexts/OverlayContext';
import { getDateString } from '../../../root/i18n/dates';
import { useTranslationContext } from '../../../root/i18n/TranslationContext';
import { useAtTheEnd } from '../../../root/useAtTheEnd';
import { createStyles } from '../../../theme/createStyles';
import { primitives } from '../../../theme/tokens/primitives';
import { centred } from '../../../ui/shapes';
import { smallText, strongText } from '../../../ui/textStyles';
import { useHorizontalInsets } from '../../../ui/useHorizontalInsets';
import { useImageGalleryContext, useImageGalleryState } from '../ImageGalleryContext';
import type { ImageGalleryState, ImageGalleryStateStore } from '../ImageGalleryStateStore';
import { BarButton, type GalleryBarProps, useBarMotion } from './bar';

export type ImageGalleryHeaderProps = GalleryBarProps;

/**
 * An index with no asset, as in an empty list, falls back to an empty object, because
 * destructuring undefined would throw. The name uses || so that an empty string also gives way to
 * the user's id; with neither, the translated label for an unknown user is shown.
 */
function selectOrigin({ assets, currentIndex }: ImageGalleryState) {
  const { created_at, user } = assets[currentIndex] ?? {};
  return { messageCreatedAt: created_at, name: user?.name || user?.id };
}

/**
 * It reads the gallery's state itself, so the header around it needs no subscription to the
 * current asset.
 */
function Origin() {
  const styles = useStyles();
  const { t, tDateTimeParser } = useTranslationContext();
  const { messageCreatedAt, name } = useImageGalleryState(selectOrigin);
  const timestampTranslationKey = 'timestamp.ImageGalleryHeader';
  // When this comes back empty, the second line is left out and the name stands alone.
  const date = getDateString({ messageCreatedAt, t, tDateTimeParser, timestampTranslationKey });
  return (
    <View accessibilityLabel="Center element" role="group" style={styles.centre}>
      <Text numberOfLines={1} style={styles.name}>
        {name || t('common.unknownUser.label', 'Unknown User')}
      </Text>
      {date ? (
        <Text numberOfLines={1} style={styles.date}>
          {date}
        </Text>
      ) : null}
    </View>
  );
}

const empty = (store: ImageGalleryStateStore) => store.clear();

/** Who sent the current asset and when, and the way back. It empties the gallery's store when it goes. */
export function ImageGalleryHeader(props: ImageGalleryHeaderProps) {
  const styles = useStyles();
  const { icons } = useComponentsContext();
  const { imageGalleryStateStore } = useImageGalleryContext();
  const { setOverlay } = useOverlayContext();
  // With 'top' the bar leaves upwards: at a measured height of 60 and a visible value of 0.25 it
  // is moved by -60 * 0.75 = -45. Until the first layout a height of 200 is assumed.
  const { motion, onLayout } = useBarMotion(props, 'top');
  // As padding, the top inset counts towards the measured height, so the hidden bar clears that
  // strip too.
  const insets = { ...useHorizontalInsets(), paddingTop: useSafeAreaInsets().top };
  useAtTheEnd(imageGalleryStateStore, empty);

  // Later styles win: the theme's container can replace the insets, but not the opacity and
  // transform of the motion.
  return (
    <Animated.View onLayout={onLayout} style={[insets, styles.container, motion]}>
      <View style={styles.row}>
        <View style={styles.side}>
          <BarButton
            accessibilityLabelKey="imageGallery.header.hideOverlay.accessibilityLabel"
            LeadingIcon={icons.ChevronLeft}
            onPress={() => setOverlay('none')}
            testID="image-gallery-close-button"
          />
        </View>
        <Origin />
        <View accessibilityLabel="Right element" aria-hidden style={[styles.side, styles.counterweight]} />
      </View>
    </Animated.View>
  );
}

ImageGalleryHeader.displayName = 'ImageGalleryHeader{imageGallery{header}}';

/**
 * The two sides take one share each and the centre two, which keeps the name in the middle
 * although only the left side holds a button. Theme values are spread last, so they override the
 * defaults.
 */
const useStyles = createStyles(({ imageGallery: { header }, semantics }) => ({
  centre: { ...centred, flex: 2, ...header.centerContainer },
  container: { backgroundColor: semantics.backgroundCoreElevation1, ...header.container },
  counterweight: { height: 24 },
  date: { ...smallText, color: semantics.textSecondary, ...header.dateText },
  name: { ...strongText, color: semantics.textPrimary, ...header.usernameText },
  row: {
    alignItems: 'center',
    borderBottomColor: semantics.borderCoreSubtle,
    borderBottomWidth: 1,
    flexDirection: 'row',
    padding: primitives.spacingXs,
    ...header.innerContainer,
  },
  side: { flex: 1 },
}));
