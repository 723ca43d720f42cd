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

const endsBelowEdge = (element: Element | null) =>
  element !== null && element.getBoundingClientRect().bottom > window.innerHeight + 1;

/** Calls `listener` when the wheel or the focus goes for rows below the window's edge. Returns its undo. */
export function onReachBelowEdge(list: Pick<FlatList, 'getScrollableNode'>, listener: () => void) {
  const node: HTMLElement = list.getScrollableNode();
  const listening = new AbortController();
  const options = { passive: true, signal: listening.signal };
  node.addEventListener(
    'wheel',
    ({ deltaY }) => deltaY > 0 && endsBelowEdge(node.firstElementChild) && listener(),
    options,
  );
  node.addEventListener('focusin', () => endsBelowEdge(document.activeElement) && listener(), options);
  return () => listening.abort();
}
