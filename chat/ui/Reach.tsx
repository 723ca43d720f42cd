import { Platform, View } from 'react-native';

interface ReachProps {
  /** How far beyond the left and right edge, in points. */
  x?: number;
  /** How far beyond the upper and lower edge. */
  y?: number;
  /** How far beyond the lower edge, where that is less. */
  bottom?: number;
}

/** Inside something pressable: lets a browser count presses beside it, where it knows no `hitSlop`. */
export const Reach = ({ x = 0, y = x, bottom = y }: ReachProps) =>
  Platform.OS === 'web' && (
    <View style={{ bottom: -bottom, left: -x, position: 'absolute', right: -x, top: -y }} />
  );
