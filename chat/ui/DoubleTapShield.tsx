import { StyleSheet, View } from 'react-native';
import { DOUBLE_TAP_MS, useTrueAfter } from '../../common';

/**
 * Lies over a screen for the first moment, so that the second half of a double tap presses nothing that has only just
 * come under the finger. A new `key` begins the moment anew.
 */
export function DoubleTapShield() {
  const isOver = useTrueAfter(DOUBLE_TAP_MS);
  return isOver ? null : <View style={StyleSheet.absoluteFill} />;
}
