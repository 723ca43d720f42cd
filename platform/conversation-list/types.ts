import type { Ref } from 'react';
import type { FlatList, FlatListProps } from 'react-native';
import type { AnimatedProps } from 'react-native-reanimated';

export interface ConversationListHandle
  extends Pick<FlatList, 'scrollToEnd' | 'scrollToIndex' | 'scrollToOffset'> {
  /** Switches scrolling without a redraw. */
  setNativeProps(props: { scrollEnabled: boolean }): void;
}

export interface ConversationListProps<Item> extends Omit<FlatListProps<Item>, 'CellRendererComponent'> {
  /** Animates changes of the list's own frame, on the phone. */
  layout?: AnimatedProps<object>['layout'];
  ref?: Ref<ConversationListHandle>;
  /** A row redraws only when its item changes. The toolkit's types leave this setting out. */
  strictMode?: boolean;
}
