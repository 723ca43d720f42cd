import { type PropsWithChildren, useMemo } from 'react';
import { useColorScheme, View } from 'react-native';
import { chatStyleFor } from '../../../app/testing';
import { Chat, OverlayProvider, useChatContext, useCreateChatClient, useTheme } from '../../../chat';
import type { HostProps } from './signIn';

const ACCESSIBILITY = { enabled: true };

function Ground({ children }: PropsWithChildren) {
  const backgroundColor = useTheme().theme.semantics.backgroundCoreApp;
  return <View style={{ backgroundColor, flex: 1 }}>{children}</View>;
}

/** The chat kit's providers as the app sets them up. Its children show once the client is connected. */
export function ChatHost({ apiKey, baseURL, children, tokenProvider, user }: PropsWithChildren<HostProps>) {
  const options = { client: { baseURL } };
  const client = useCreateChatClient({ apiKey, options, tokenOrProvider: tokenProvider, userData: user });
  const style = chatStyleFor(useColorScheme());
  const overlay = useMemo(() => ({ style }), [style]);
  if (!client) return null;
  return (
    <OverlayProvider accessibility={ACCESSIBILITY} value={overlay}>
      <Chat client={client} style={style}>
        <Ground>{children}</Ground>
      </Chat>
    </OverlayProvider>
  );
}

/** Inside `ChatHost`: the chat whose `cid` the journey named. `Channel` loads it. */
export function useNamedChannel({ cid = '' }: HostProps['params']) {
  const { client } = useChatContext();
  return useMemo(() => client.channel('messaging', cid.replace('messaging:', '')), [cid, client]);
}
