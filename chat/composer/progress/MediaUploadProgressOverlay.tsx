/*
 * Covers its parent with a translucent layer and centres a progress sign in it. The ring comes
 * from the components context, so a replacement given there is drawn instead. Touches pass through
 * the layer to what lies below.
 */
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { createStyles } from '../../theme/createStyles';
import { useTheme } from '../../theme/ThemeContext';
import { centred } from '../../ui/shapes';

export interface MediaUploadProgressOverlayProps {
  /** Percent. Without it the platform's spinner shows. */
  progress?: number;
  /**
   * Like strokeWidth, it applies to the ring alone; the platform's spinner keeps its own size.
   */
  size?: number;
  strokeWidth?: number;
  testID?: string;
}

/** Dims the picture that it lies over while that is uploading. */
export function MediaUploadProgressOverlay({
  progress,
  size = 18,
  strokeWidth = 3,
  testID,
}: MediaUploadProgressOverlayProps) {
  const styles = useStyles();
  const { messageItemView, semantics } = useTheme().theme;
  // The same theme style goes to the ring and to the spinner.
  const { indicator } = messageItemView.attachmentUploadIndicator;
  const { CircularProgressIndicator } = useComponentsContext();
  // A progress of 0 is a number and draws the empty ring. NaN is one too, and the default ring
  // then spins by itself.
  return (
    <View style={styles.layer} testID={testID && `${testID}-content`}>
      {typeof progress === 'number' ? (
        <CircularProgressIndicator
          backgroundColor={semantics.backgroundCoreElevation0}
          filledColor={semantics.accentPrimary}
          progress={progress}
          size={size}
          strokeWidth={strokeWidth}
          style={indicator}
          unfilledColor={semantics.borderCoreDefault}
        />
      ) : (
        <ActivityIndicator aria-hidden color={semantics.accentPrimary} style={indicator} />
      )}
    </View>
  );
}

/**
 * The theme's overlayContent is spread last, so it can replace any of the values above it, the
 * dimming colour included.
 */
const useStyles = createStyles(({ messageItemView, semantics }) => ({
  layer: {
    ...StyleSheet.absoluteFill,
    ...centred,
    backgroundColor: semantics.backgroundCoreOverlayLight,
    pointerEvents: 'none',
    ...messageItemView.attachmentUploadIndicator.overlayContent,
  },
}));
