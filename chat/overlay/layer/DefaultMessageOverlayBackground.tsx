/*
 * Fills its parent with the theme's `badgeBgOverlay` colour and lets presses through to what lies
 * beneath it.
 */
import { StyleSheet, View } from 'react-native';
import { createStyles } from '../../theme/createStyles';

export function DefaultMessageOverlayBackground() {
  return <View style={useStyles().background} />;
}

const useStyles = createStyles(({ semantics }) => ({
  background: {
    ...StyleSheet.absoluteFill,
    backgroundColor: semantics.badgeBgOverlay,
    pointerEvents: 'none',
  },
}));
