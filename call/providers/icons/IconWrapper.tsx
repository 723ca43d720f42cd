import type { PropsWithChildren } from 'react';
import { StyleSheet, View } from 'react-native';

/** Centres an icon in its box, also one that is larger than the box. */
export function IconWrapper({ children }: PropsWithChildren) {
  return <View style={styles.wrapper}>{children}</View>;
}

const styles = StyleSheet.create({ wrapper: { alignItems: 'center', flex: 1, justifyContent: 'center' } });
