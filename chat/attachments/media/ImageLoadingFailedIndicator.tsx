import { Pressable, StyleSheet } from 'react-native';
import { useMessageContext } from '../../root/contexts/MessageContext';
import { createStyles } from '../../theme/createStyles';
import { RetryBadge } from '../../ui/badges/failureBadges';
import { centred } from '../../ui/shapes';

export interface ImageLoadingFailedIndicatorProps {
  onReloadImage: () => void;
}

export function ImageLoadingFailedIndicator({ onReloadImage }: ImageLoadingFailedIndicatorProps) {
  const styles = useStyles();
  const { onLongPress } = useMessageContext();
  return (
    <Pressable
      accessibilityLabel="Image Loading Error Indicator"
      onLongPress={(event) => onLongPress?.({ emitter: 'failed-image', event })}
      onPress={() => onReloadImage()}
      style={styles.cover}
    >
      <RetryBadge size="lg" />
    </Pressable>
  );
}

const useStyles = createStyles(({ semantics }) => ({
  cover: { ...StyleSheet.absoluteFill, ...centred, backgroundColor: semantics.backgroundCoreOverlayLight },
}));
