import { FlatList } from 'react-native';
import Animated from 'react-native-reanimated';
import type { ConversationListProps } from './types';
import { useHeldTarget } from './useHeldTarget';
import { useHoldWhileAway } from './useHoldWhileAway';

/** The list that holds a conversation: row 0 is the newest, and offsets count from its end. */
export function ConversationList<Item>({ layout, ...given }: ConversationListProps<Item>) {
  const props = useHeldTarget(useHoldWhileAway(given));
  return layout ? <Animated.FlatList {...props} layout={layout} /> : <FlatList {...props} />;
}
