import type { FlatList } from 'react-native';

// The gesture system's list, which takes a touch from the sheet's drag while it may scroll.
export { FlatList as SheetList } from 'react-native-gesture-handler';

export function setListScrolling(list: Pick<FlatList, 'getScrollableNode' | 'setNativeProps'>, on: boolean) {
  list.setNativeProps({ scrollEnabled: on });
}

/** A finger raises the sheet by dragging it. */
export const onReachBelowEdge =
  (_list: Pick<FlatList, 'getScrollableNode'>, _listener: () => void) => () => {};
