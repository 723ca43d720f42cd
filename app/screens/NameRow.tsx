import type { PropsWithChildren } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { TEXTS } from '../texts';
import { Subject, useSubject } from '../ui/Subject';
import { s } from '../ui/styles';

/** A person in a list on a padded page, with room for a button at its end. */
export function NameRow({ name, children }: PropsWithChildren<{ name?: string }>) {
  const subject = useSubject(name || TEXTS.someone);
  return (
    <View role="listitem" style={[s.row, styles.row]}>
      <Text id={subject.id} style={[s.name, s.rowText, styles.name]}>
        {subject.name}
      </Text>
      <Subject value={subject}>{children}</Subject>
    </View>
  );
}

const { padding } = s.column;

const styles = StyleSheet.create({
  row: { minHeight: 56, marginHorizontal: -padding, paddingHorizontal: padding, paddingVertical: 0 },
  // A name of two lines would touch the row's edges.
  name: { paddingVertical: 6 },
});
