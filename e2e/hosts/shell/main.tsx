/// <reference types="vite/client" />
import '../../../testing/browserGlobals';
import type { ComponentType } from 'react';
import { createRoot } from 'react-dom/client';
import { GestureHandlerRootView } from 'react-native-gesture-handler';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { addWindowHost } from '../../../testing/windowHost';
import { type HostProps, signIn } from './signIn';

const HOSTS = import.meta.glob<ComponentType<HostProps>>('../*.tsx', { import: 'default' });

const { host, session = '', ...params } = Object.fromEntries(new URLSearchParams(location.hash.slice(1)));
const load = HOSTS[`../${host}.tsx`];
if (!load) throw new Error(`There is no e2e/hosts/${host}.tsx.`);
const [Host, member] = await Promise.all([load(), signIn(session)]);

createRoot(addWindowHost()).render(
  <GestureHandlerRootView style={{ flex: 1 }}>
    <SafeAreaProvider>
      <Host {...member} params={params} />
    </SafeAreaProvider>
  </GestureHandlerRootView>,
);
