import { type StyleProp, Text, type TextStyle } from 'react-native';

export interface EmojiProps {
  item: string;
  size: number;
  style?: StyleProp<TextStyle>;
  testID?: string;
}

export function Emoji({ item, size, style, testID }: EmojiProps) {
  return (
    <Text
      numberOfLines={1}
      style={[{ fontSize: size, lineHeight: size + 4, textAlign: 'center' }, style]}
      testID={testID}
    >
      {item}
    </Text>
  );
}
