import { memo } from 'react';
import { StyleSheet } from 'react-native';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { useTheme } from '../../theme/ThemeContext';
import { NativeShimmerView } from '../../ui/indicators/NativeShimmerView';

export const ImageLoadingIndicator = memo(function ImageLoadingIndicator() {
  const { t } = useTranslationContext();
  const { semantics } = useTheme().theme;
  return (
    <NativeShimmerView
      accessibilityLabel={t('attachment.image.loading.accessibilityLabel', 'Image Loading Indicator')}
      accessible
      enabled
      gradientColor={semantics.skeletonLoadingHighlight}
      role="img"
      style={styles.cover}
    />
  );
});

const styles = StyleSheet.create({
  // It may go while the picture is being pressed. Firefox then has no click for an element that was pressed.
  cover: { ...StyleSheet.absoluteFill, pointerEvents: 'none' },
});
