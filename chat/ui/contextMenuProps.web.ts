import type { GestureResponderEvent } from 'react-native';

/** The props with which a view answers a right click and the keyboard's menu key, in place of the browser. */
export const contextMenuProps = (onRequest: (event: GestureResponderEvent) => void) => ({
  onContextMenu(event: GestureResponderEvent) {
    event.preventDefault();
    onRequest(event);
  },
});
