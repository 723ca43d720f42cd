import type { Ref } from 'react';
import { FlatList } from 'react-native';
import Animated from 'react-native-reanimated';
import type { ConversationListProps } from './types';

/** The list that holds a conversation: row 0 is the newest, and offsets count from its end. */
export function ConversationList<Item>({ layout, ref, ...props }: ConversationListProps<Item>) {
  const listRef = ref as Ref<FlatList<Item>>;
  return layout ? (
    <Animated.FlatList {...props} layout={layout} ref={listRef} />
  ) : (
    <FlatList {...props} ref={listRef} />
  );
}
