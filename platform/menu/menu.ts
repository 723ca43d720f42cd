import { StyleSheet, type View, type ViewStyle } from 'react-native';

/** Covers all that the app can draw on. */
export const coverWindow: ViewStyle = StyleSheet.absoluteFill;

/** Gives the keyboard and the pointer to the menus inside this view. Returns the undo. */
export const holdMenu = (_layer: View): (() => void) | undefined => undefined;
