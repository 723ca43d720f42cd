import { StyleSheet, Text } from 'react-native';

/** A text that takes no room and that only a screen reader meets. */
export function HiddenA11yText({ label }: { label?: string }) {
  if (!label) return null;
  return (
    <Text aria-label={label} style={styles.hidden}>
      {label}
    </Text>
  );
}

const styles = StyleSheet.create({
  hidden: { height: 1, opacity: 0, overflow: 'hidden', position: 'absolute', width: 1 },
});
