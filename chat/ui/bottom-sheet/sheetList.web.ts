import type { FlatList } from 'react-native';

// The browser shares a touch out by `touch-action`. The gesture system's list would overwrite that, and
// would keep a mouse from dragging the sheet.
export { FlatList as SheetList } from 'react-native';

export function setListScrolling(list: Pick<FlatList, 'getScrollableNode'>, on: boolean) {
  const node: HTMLElement = list.getScrollableNode();
  const shareTouches = () => {
    node.style.touchAction = on ? 'pan-y' : 'none';
    // At the list's start a finger that pulls down moves the sheet. Safari ignores this value.
    if (on && node.scrollTop <= 0) node.style.touchAction = 'pan-down';
  };
  node.style.overflowY = on ? 'auto' : 'hidden';
  node.style.overscrollBehavior = 'contain';
  node.onscroll = shareTouches;
  shareTouches();
}
