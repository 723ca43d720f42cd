import { type PropsWithChildren, useMemo } from 'react';
import { StyleSheet, View } from 'react-native';
import { GestureHandlerRootView } from 'react-native-gesture-handler';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { chatStyle } from '../app/testing';
import { OverlayProvider } from '../chat';
import type { Settings } from './settings';

const ACCESSIBILITY = { enabled: true };

/** What the app puts around its chat screens. */
export function Providers({ children, settings }: PropsWithChildren<{ settings: Settings }>) {
  const style = settings.colors === 'vinto' ? chatStyle : undefined;
  const overlay = useMemo(() => ({ style }), [style]);
  // Only the browser's toolkit knows `dir`. It turns `start` and `end` round for all views below.
  const direction: object = { dir: settings.direction };
  return (
    <View {...direction} style={styles.fill}>
      <GestureHandlerRootView style={styles.fill}>
        <SafeAreaProvider>
          <OverlayProvider accessibility={ACCESSIBILITY} value={overlay}>
            {children}
          </OverlayProvider>
        </SafeAreaProvider>
      </GestureHandlerRootView>
    </View>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
