/*
 * Covers a tile whose picture could not be loaded with a badge that loads it again when pressed,
 * while a long press still goes to the message.
 */
import { Pressable, StyleSheet } from 'react-native';
import { useMessageContext } from '../../root/contexts/MessageContext';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { createStyles } from '../../theme/createStyles';
import { RetryBadge } from '../../ui/badges/failureBadges';
import { centred } from '../../ui/shapes';

export interface ImageLoadingFailedIndicatorProps {
  onReloadImage: () => void;
}

export function ImageLoadingFailedIndicator({ onReloadImage }: ImageLoadingFailedIndicatorProps) {
  const styles = useStyles();
  const { t } = useTranslationContext();
  // The cover takes the touches of the tile, so it has to pass a long press on itself. `emitter`
  // tells the handler where it came from.
  const { onLongPress } = useMessageContext();
  // `onPress` is wrapped so that the press event does not reach `onReloadImage`, which takes no
  // arguments.
  return (
    <Pressable
      accessibilityLabel={t(
        'attachment.image.loadingFailed.accessibilityLabel',
        'Image Loading Error Indicator',
      )}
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
