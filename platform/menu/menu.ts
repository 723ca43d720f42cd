import { StyleSheet, type View, type ViewStyle } from 'react-native';

/** Covers all that the app can draw on. */
export const coverWindow: ViewStyle = StyleSheet.absoluteFill;

/** Props that let a right click or the keyboard's menu key open a view's menu. A phone has only the long press. */
export const contextMenuProps = (_open: () => void): object => ({});

/** Gives the keyboard and the pointer to the menus inside this view. Returns the undo. */
export const holdMenu = (_layer: View): (() => void) | undefined => undefined;
