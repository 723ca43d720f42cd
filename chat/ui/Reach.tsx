import { Platform, View } from 'react-native';

interface ReachProps {
  /** How far beyond the left and right edge, in points. */
  x?: number;
  /** How far beyond the upper and lower edge. */
  y?: number;
}

/** Inside something pressable: lets a browser count presses beside it, where it knows no `hitSlop`. */
export const Reach = ({ x = 0, y = x }: ReachProps) =>
  Platform.OS === 'web' && (
    <View style={{ bottom: -y, left: -x, position: 'absolute', right: -x, top: -y }} />
  );
