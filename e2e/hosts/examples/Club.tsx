import { useEffect, useMemo, useState } from 'react';
import { Button, Text, useColorScheme } from 'react-native';
import {
  CallContent,
  DravelCall,
  DravelVideo,
  RingingCallContent,
  useCalls,
  useCreateVideoClient,
} from '../../../call';
import {
  Channel,
  ChannelDetails,
  ChannelDetailsContextProvider,
  ChannelList,
  Chat,
  MessageComposer,
  MessageList,
  mergeThemes,
  OverlayProvider,
  useCreateChatClient,
  WithComponents,
} from '../../../chat';
import {
  ChannelPaginator,
  type ChatChannel,
  type DravelChat,
  generateRandomId,
  nowNs,
} from '../../../clients/chat';
import type { Account } from './Account';
import { ClubCallControls, callStyle, callTexts, i18n, pieces, style, theme } from './clubLook';

/** Sends without touching what stands in the text box. What fails stays in the list, to be sent again. */
function greet(channel: ChatChannel) {
  const now = nowNs();
  return channel.messageOperations.send({
    localMessage: {
      id: generateRandomId(),
      cid: channel.requireCid(),
      type: 'regular',
      status: 'sending',
      text: 'Hello, club',
      user: channel.getClient().user,
      created_at: now,
      updated_at: now,
    },
  });
}

function Chats({ client, onCall }: { client: DravelChat; onCall: (channel: ChatChannel) => void }) {
  const [paginator] = useState(() => new ChannelPaginator({ client, id: 'club' }));
  useEffect(() => client.channelManager.insertPaginator({ paginator }), [client, paginator]);
  const [channel, setChannel] = useState<ChatChannel>();
  const [showsDetails, setShowsDetails] = useState(false);
  if (!channel) return <ChannelList onSelect={setChannel} paginator={paginator} />;
  if (showsDetails)
    return (
      <ChannelDetailsContextProvider channel={channel}>
        <ChannelDetails onBack={() => setShowsDetails(false)} />
      </ChannelDetailsContextProvider>
    );
  return (
    <Channel channel={channel}>
      <Button onPress={() => setShowsDetails(true)} title="Details" />
      <Button onPress={() => onCall(channel)} title="Call" />
      <Button onPress={() => greet(channel).catch(() => {})} title="Greet" />
      <MessageList />
      <MessageComposer />
    </Channel>
  );
}

const ClubCallContent = () => <CallContent CallControls={ClubCallControls} />;

function Ringing() {
  const call = useCalls().find(({ ringing }) => ringing);
  return (
    call && (
      <DravelCall call={call}>
        <RingingCallContent CallContent={ClubCallContent} />
      </DravelCall>
    )
  );
}

/** A small club's messenger on both kits, with a look of its own. */
export function Club({ apiKey, baseURL, tokenProvider, user }: Account) {
  const options = { client: { baseURL } };
  const client = useCreateChatClient({ apiKey, options, tokenOrProvider: tokenProvider, userData: user });
  const calls = useCreateVideoClient({ apiKey, options: { baseURL }, tokenProvider, user });
  const [failure, setFailure] = useState<Error>();
  const scheme = useColorScheme();
  const look = useMemo(() => ({ style: mergeThemes({ scheme, style, theme }) }), [scheme]);
  if (!client || !calls) return null;

  function ring({ state }: ChatChannel) {
    const members = Object.keys(state.members).map((user_id) => ({ user_id }));
    const call = calls?.call('default', `club-${Date.now()}`);
    call?.getOrCreate({ data: { members }, ring: true }).catch(setFailure);
  }
  return (
    <DravelVideo client={calls} style={callStyle} translationsOverrides={callTexts}>
      <OverlayProvider accessibility={{ enabled: true }} i18nInstance={i18n} value={look}>
        <WithComponents overrides={pieces}>
          <Chat client={client} i18nInstance={i18n}>
            <Chats client={client} onCall={ring} />
          </Chat>
        </WithComponents>
      </OverlayProvider>
      <Text>{failure?.message}</Text>
      <Ringing />
    </DravelVideo>
  );
}
