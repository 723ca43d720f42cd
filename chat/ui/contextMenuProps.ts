import type { GestureResponderEvent } from 'react-native';

/** The props with which a view answers a right click and the keyboard's menu key. A phone has neither. */
export const contextMenuProps = (_onRequest: (event: GestureResponderEvent) => void): object => ({});
