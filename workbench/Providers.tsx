/*
 * Puts the chat's providers around a page and applies the chosen look to them. The settings decide
 * the style and the reading direction. The fake setup goes two ways: its client to the chat
 * components, and the whole of it into `FakeChatContext`, where the workbench's hooks find it.
 */
import { type PropsWithChildren, useMemo } from 'react';
import { StyleSheet, View } from 'react-native';
import { GestureHandlerRootView } from 'react-native-gesture-handler';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { chatStyleFor } from '../app/testing';
import { Chat, OverlayProvider } from '../chat';
import type { FakeChatSetup } from '../clients/chat/testing';
import { FakeChatContext } from './fakeChat';
import type { Settings } from './settings';

/**
 * Defined once out here, so the provider gets the same object on every render.
 */
const ACCESSIBILITY = { enabled: true };

export interface Surroundings {
  chat: FakeChatSetup;
  settings: Settings;
}

/** What the app puts around its chat screens. */
export function Providers({ chat, children, settings }: PropsWithChildren<Surroundings>) {
  // Any other choice of colours leaves the style undefined, so nothing is passed over the chat
  // kit's own look.
  const style = settings.colors === 'vinto' ? chatStyleFor(settings.scheme) : undefined;
  // Keeps its identity while `style` does, so that a mere render does not renew the overlay's
  // value.
  const overlay = useMemo(() => ({ style }), [style]);
  // Only the browser's toolkit knows `dir`. It turns `start` and `end` round for all views below.
  const direction: object = { dir: settings.direction };
  return (
    <View {...direction} style={styles.fill}>
      <GestureHandlerRootView style={styles.fill}>
        <SafeAreaProvider>
          <OverlayProvider accessibility={ACCESSIBILITY} value={overlay}>
            <Chat client={chat.client} style={style}>
              <FakeChatContext value={chat}>{children}</FakeChatContext>
            </Chat>
          </OverlayProvider>
        </SafeAreaProvider>
      </GestureHandlerRootView>
    </View>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
