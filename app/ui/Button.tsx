import { useContext } from 'react';
import { ActivityIndicator, Pressable, StyleSheet, Text } from 'react-native';
import { useFocusWhileDisabled } from '../../platform';
import { C } from './palette';
import { Subject } from './Subject';
import { s } from './styles';

const KINDS = {
  main: { frame: undefined, text: C.cream, spinner: C.cream },
  plain: { frame: s.plain, text: C.maroon, spinner: C.maroon },
  danger: { frame: s.danger, text: C.red, spinner: C.maroon },
};

interface ButtonProps {
  label: string;
  onPress: () => void;
  kind?: keyof typeof KINDS;
  /** Shows a spinner in the label's place, and takes no press. */
  busy?: boolean;
  disabled?: boolean;
}

export function Button({ label, onPress, kind = 'main', busy, disabled }: ButtonProps) {
  const { frame, text, spinner } = KINDS[kind];
  const isOff = busy || disabled;
  const subject = useContext(Subject);
  return (
    <Pressable
      ref={useFocusWhileDisabled(isOff)}
      role="button"
      aria-label={label}
      accessibilityHint={subject.name}
      aria-describedby={subject.id}
      aria-busy={busy}
      disabled={isOff}
      onPress={() => onPress()}
      style={({ pressed }) => [s.btn, frame, (pressed || isOff) && s.dimmed]}
    >
      {/* The unseen label keeps the button's width while the spinner shows. */}
      <Text style={[s.btnText, { color: text, opacity: busy ? 0 : 1 }]}>{label}</Text>
      {busy && <ActivityIndicator color={spinner} style={StyleSheet.absoluteFill} />}
    </Pressable>
  );
}
