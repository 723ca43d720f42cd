/*
 * Registers a root that signs in with the session it is given and mounts the conversation once the
 * account, key and token provider have come. Until then the providers stand empty.
 */
import 'react-native-gesture-handler';
import { registerRootComponent } from 'expo';
import { useEffect, useState } from 'react';
import { GestureHandlerRootView } from 'react-native-gesture-handler';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import Conversation from '../Conversation';
import { type HostProps, signIn } from './signIn';

const ORIGIN = process.env.EXPO_PUBLIC_VINTO_URL;

/** A phone's journey hands in the session and the host's `params` as the root's first properties. */
function Root({ session = '', ...params }: HostProps['params']) {
  const [member, setMember] = useState<Omit<HostProps, 'params'>>();
  // `void` keeps the promise away from React, which would take an effect's return value for a
  // cleanup function.
  useEffect(() => void signIn(session, ORIGIN).then(setMember), [session]);
  return (
    <GestureHandlerRootView style={{ flex: 1 }}>
      <SafeAreaProvider>{member && <Conversation {...member} params={params} />}</SafeAreaProvider>
    </GestureHandlerRootView>
  );
}

registerRootComponent(Root);
