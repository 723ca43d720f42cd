import { useEffect, useMemo, useState } from 'react';
import {
  Channel,
  ChannelList,
  Chat,
  MessageComposer,
  MessageList,
  OverlayProvider,
  useCreateChatClient,
} from '../../../chat';
import { ChannelPaginator, type ChatChannel } from '../../../clients/chat';
import { outgoing } from '../../../platform';
import type { Account } from './Account';

export function Chats({ apiKey, baseURL, tokenProvider, user }: Account) {
  const options = { client: { baseURL, outgoingStorage: outgoing } };
  const client = useCreateChatClient({ apiKey, options, tokenOrProvider: tokenProvider, userData: user });
  const paginator = useMemo(() => client && new ChannelPaginator({ client, id: 'chats' }), [client]);
  useEffect(() => paginator && client?.channelManager.insertPaginator({ paginator }), [client, paginator]);
  const [channel, setChannel] = useState<ChatChannel>();
  if (!client || !paginator) return null;
  return (
    <OverlayProvider accessibility={{ enabled: true }}>
      <Chat client={client}>
        {channel?.getClient() === client ? (
          <Channel channel={channel}>
            <MessageList />
            <MessageComposer />
          </Channel>
        ) : (
          <ChannelList paginator={paginator} onSelect={setChannel} />
        )}
      </Chat>
    </OverlayProvider>
  );
}
