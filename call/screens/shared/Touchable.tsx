import type { Ref } from 'react';
import { Pressable, type PressableProps, type StyleProp, type View, type ViewStyle } from 'react-native';
import { common } from './layout';

interface TouchableProps extends Omit<PressableProps, 'onPress' | 'style'> {
  onPress?: () => void;
  ref?: Ref<View>;
  style?: StyleProp<ViewStyle>;
}

/** A button that fades under the finger. Its handler is not given the event. */
export function Touchable({ onPress, style, ...props }: TouchableProps) {
  return (
    <Pressable
      {...props}
      onPress={() => onPress?.()}
      role="button"
      style={({ pressed }) => [pressed && common.pressed, style]}
    />
  );
}
