import { KeyboardAvoidingView, type KeyboardAvoidingViewProps, StyleSheet } from 'react-native';

export type KeyboardCompatibleViewProps = KeyboardAvoidingViewProps;

/**
 * Fills its parent and keeps its content above the keyboard. Android needs the padding too, since an app that draws
 * from edge to edge is not resized; a browser makes the room itself, and there this is a plain view.
 */
export function KeyboardCompatibleView({
  behavior = 'padding',
  style,
  ...props
}: KeyboardCompatibleViewProps) {
  return <KeyboardAvoidingView {...props} behavior={behavior} style={[styles.fill, style]} />;
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
