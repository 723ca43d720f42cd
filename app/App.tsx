import { StatusBar } from 'expo-status-bar';
import { useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import { GestureHandlerRootView } from 'react-native-gesture-handler';
import { SafeAreaProvider, SafeAreaView } from 'react-native-safe-area-context';
import { aimedPresses, followStartSign, keyboard, refuseFileDrops } from '../platform';
import { Main } from './Main';
import { Safeguard } from './Safeguard';
import { C } from './ui/palette';
import { s } from './ui/styles';

export default function App() {
  useEffect(keyboard.keepPageAbove, []);
  useEffect(refuseFileDrops, []);
  useEffect(followStartSign, []);
  return (
    <GestureHandlerRootView style={s.fill}>
      <SafeAreaProvider>
        <StatusBar style="light" />
        <SafeAreaView style={styles.frame}>
          <View {...aimedPresses} role="main" style={styles.page}>
            <Safeguard>
              <Main />
            </Safeguard>
          </View>
        </SafeAreaView>
      </SafeAreaProvider>
    </GestureHandlerRootView>
  );
}

const styles = StyleSheet.create({
  frame: { flex: 1, backgroundColor: C.maroon },
  page: { flex: 1, backgroundColor: C.page },
});
