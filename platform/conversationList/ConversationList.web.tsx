import type { Ref } from 'react';
import { FlatList } from 'react-native';
import { BottomUpList } from './browser/BottomUpList';
import type { ConversationListProps } from './types';

/**
 * In a browser the toolkit's list keeps no reading position, sends no drag events and needs many seconds
 * for a far jump, so an inverted list is our own.
 */
export function ConversationList<Item>({ layout: _, ...props }: ConversationListProps<Item>) {
  return props.inverted ? (
    <BottomUpList {...props} />
  ) : (
    <FlatList {...props} ref={props.ref as Ref<FlatList<Item>>} />
  );
}
