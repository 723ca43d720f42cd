import type { PropsWithChildren } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { TEXTS } from '../texts';
import { s } from '../ui/styles';

/** A person in a list on a padded page, with room for a button at its end. */
export function NameRow({ name, children }: PropsWithChildren<{ name?: string }>) {
  return (
    <View role="listitem" style={[s.row, styles.row]}>
      <Text style={[s.name, s.rowText]}>{name || TEXTS.someone}</Text>
      {children}
    </View>
  );
}

const { padding } = s.column;

const styles = StyleSheet.create({
  row: { minHeight: 56, marginHorizontal: -padding, paddingHorizontal: padding, paddingVertical: 0 },
});
