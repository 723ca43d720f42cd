import { useEffect, useRef } from 'react';
import type { FlatListProps } from 'react-native';
import type { FlatList } from 'react-native-gesture-handler';
import { useAnimatedReaction } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { useBottomSheetContext } from '../../root/contexts/BottomSheetContext';
import { useStableCallback } from '../../root/useStableCallback';
import { onReachBelowEdge, SheetList, setListScrolling } from './sheetList';

/** A list inside a sheet. Unless `scrollEnabled` is given it scrolls only at the sheet's top snap point. */
export function DravelBottomSheetModalFlatList<Item>({ scrollEnabled, ...props }: FlatListProps<Item>) {
  const { currentSnapIndex, topSnapIndex } = useBottomSheetContext();
  const list = useRef<FlatList<Item>>(null);
  const setScrolling = useStableCallback((on: boolean) => {
    if (list.current) setListScrolling(list.current, on);
  });

  // Each time, also with the same answer: a change of the owner's `scrollEnabled` has set the list's own meanwhile.
  useAnimatedReaction(
    () => scrollEnabled ?? currentSnapIndex.get() === topSnapIndex.get(),
    (on) => scheduleOnRN(setScrolling, on),
  );

  useEffect(() => {
    if (list.current) return onReachBelowEdge(list.current, () => currentSnapIndex.set(topSnapIndex.get()));
  }, [currentSnapIndex, topSnapIndex]);

  return <SheetList {...props} ref={list} scrollEnabled={scrollEnabled ?? false} />;
}
