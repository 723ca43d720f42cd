import { Text } from 'react-native';

export interface EmojiProps {
  item: string;
  size: number;
  testID?: string;
}

export function Emoji({ item, size, testID }: EmojiProps) {
  return (
    <Text
      numberOfLines={1}
      style={{ fontSize: size, lineHeight: size + 4, textAlign: 'center' }}
      testID={testID}
    >
      {item}
    </Text>
  );
}
