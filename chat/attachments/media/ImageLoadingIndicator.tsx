import { memo } from 'react';
import { StyleSheet } from 'react-native';
import { useTheme } from '../../theme/ThemeContext';
import { NativeShimmerView } from '../../ui/indicators/NativeShimmerView';

export const ImageLoadingIndicator = memo(function ImageLoadingIndicator() {
  const { semantics } = useTheme().theme;
  return (
    <NativeShimmerView
      accessibilityLabel="Image Loading Indicator"
      accessible
      enabled
      gradientColor={semantics.skeletonLoadingHighlight}
      style={styles.cover}
    />
  );
});

const styles = StyleSheet.create({
  // It may go while the picture is being pressed. Firefox then has no click for an element that was pressed.
  cover: { ...StyleSheet.absoluteFill, pointerEvents: 'none' },
});
