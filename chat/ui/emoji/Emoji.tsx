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
      // On a phone with large text it would outgrow the buttons of the reactions, and be cut to an ellipsis.
      maxFontSizeMultiplier={1.2}
      numberOfLines={1}
      style={[{ fontSize: size, lineHeight: size + 4, textAlign: 'center' }, style]}
      testID={testID}
    >
      {item}
    </Text>
  );
}
