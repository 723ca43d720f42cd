import { useEffect, useMemo, useState } from 'react';
import { Button, Text } from 'react-native';
import {
  Channel,
  ChannelList,
  Chat,
  MessageComposer,
  MessageList,
  OverlayProvider,
  useChatContext,
  WithComponents,
} from '../../chat';
import { setBindingLoader } from '../../chat/offline/binding';
import { ChannelPaginator, type ChatChannel, DravelChat } from '../../clients/chat';
import type { SqliteHandle } from '../../platform';
import type { HostProps } from './shell/signIn';

/** The journey puts these on the page; they reach a real file. */
const file = window as unknown as Pick<SqliteHandle, 'execute' | 'executeBatch'>;

// A phone has all of its code with it. Here it is fetched while there still is a server.
await import('../../clients/chat/offline/OfflineSession');
await import('../../chat/offline/store');

setBindingLoader(() => ({
  open: () => ({ execute: file.execute, executeBatch: file.executeBatch, close() {}, delete() {} }),
}));

const OVERRIDES = { ChatLoadingIndicator: () => <Text>Opening the store</Text> };

function Screens() {
  const { client } = useChatContext();
  const [channel, setChannel] = useState<ChatChannel>();
  const paginator = useMemo(() => {
    const paginator = new ChannelPaginator({ client, id: 'chats' });
    client.channelManager.insertPaginator({ paginator });
    return paginator;
  }, [client]);
  if (!channel) return <ChannelList onSelect={setChannel} paginator={paginator} />;
  return (
    <Channel channel={channel}>
      <MessageList />
      <MessageComposer />
    </Channel>
  );
}

/** List and chat with offline support. It starts at a press, so that a journey can take the server away first. */
export default function Offline({ apiKey, tokenProvider, user }: HostProps) {
  const [token, setToken] = useState('');
  const [client, setClient] = useState<DravelChat>();

  useEffect(() => void tokenProvider().then(setToken), [tokenProvider]);

  function start() {
    const started = new DravelChat(apiKey, { client: { persistUserOnConnectionFailure: true } });
    void started.connectUser(user, token);
    setClient(started);
  }

  if (!client) return token ? <Button onPress={start} title="Start" /> : null;
  return (
    <WithComponents overrides={OVERRIDES}>
      <OverlayProvider accessibility={{ enabled: true }}>
        <Chat client={client} enableOfflineSupport>
          <Screens />
        </Chat>
      </OverlayProvider>
    </WithComponents>
  );
}
