import { StyleSheet, View } from 'react-native';
import { DOUBLE_TAP_MS, useTrueAfter } from '../../common';

/** Lies over a modal for the first moment: the second half of a double tap must press nothing in what it has opened. */
export function DoubleTapShield() {
  const isOver = useTrueAfter(DOUBLE_TAP_MS);
  return isOver ? null : <View style={StyleSheet.absoluteFill} />;
}
