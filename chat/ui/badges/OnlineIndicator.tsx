/*
 * Draws a round presence dot, coloured by whether the person is online. The border's colour comes
 * from the theme, but its width comes with the side from the table that also serves to place the
 * dot on an avatar.
 */
import { View } from 'react-native';
import { createStyles } from '../../theme/createStyles';
import { primitives } from '../../theme/tokens/primitives';
import { type OnlineIndicatorSize, onlineIndicatorSizes } from '../avatar/sizes';

export interface OnlineIndicatorProps {
  online: boolean;
  size?: OnlineIndicatorSize;
}

export function OnlineIndicator({ online, size = 'md' }: OnlineIndicatorProps) {
  const styles = useStyles();
  // The border lies within the side, so "md" shows 12 - 2 × 2 = 8 of colour.
  return (
    <View
      style={[styles.dot, online ? styles.online : styles.offline, onlineIndicatorSizes[size]]}
      testID="online-indicator"
    />
  );
}

const useStyles = createStyles(({ semantics }) => ({
  dot: { borderColor: semantics.presenceBorder, borderRadius: primitives.radiusMax },
  offline: { backgroundColor: semantics.presenceBgOffline },
  online: { backgroundColor: semantics.presenceBgOnline },
}));
