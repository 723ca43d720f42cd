/*
 * Lets a screen reader page through the gallery. The background becomes an adjustable element
 * whose value runs from 1 to the number of assets, and its actions write the store's currentIndex.
 * The store publishes the new index, which comes back through selectCurrent and changes the value
 * and text that are read out.
 */
import type { ComponentProps } from 'react';
import type { AccessibilityActionEvent } from 'react-native';
import Animated from 'react-native-reanimated';
import { useA11yLabel } from '../../root/accessibility/useA11yLabel';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { selectCurrent, useImageGalleryContext, useImageGalleryState } from './ImageGalleryContext';

const ACTIONS = [{ name: 'increment' }, { name: 'decrement' }];

interface ImageGalleryA11yProbeProps {
  containerBackground: ComponentProps<typeof Animated.View>['style'];
}

/** The gallery's background as a screen reader meets it: it tells the position, and pages. */
export function ImageGalleryA11yProbe({ containerBackground }: ImageGalleryA11yProbeProps) {
  const { t } = useTranslationContext();
  const { imageGalleryStateStore: store } = useImageGalleryContext();
  const { count, index } = useImageGalleryState(selectCurrent);
  const text = useA11yLabel('imageGallery.position.accessibilityLabel', { count, position: index + 1 });

  // Neither end needs a check, since the store limits the index: a decrement at index 0 asks for
  // -1 and stays at 0.
  function turnPage({ nativeEvent: { actionName } }: AccessibilityActionEvent) {
    if (actionName === 'increment') store.currentIndex += 1;
    if (actionName === 'decrement') store.currentIndex -= 1;
  }

  return (
    <Animated.View
      accessibilityActions={ACTIONS}
      accessibilityLabel={t('imageGallery.accessibilityLabel', 'Image Gallery')}
      accessibilityRole="adjustable"
      accessible
      aria-valuemax={count}
      aria-valuemin={1}
      aria-valuenow={index + 1}
      aria-valuetext={text}
      onAccessibilityAction={turnPage}
      style={containerBackground}
    />
  );
}
