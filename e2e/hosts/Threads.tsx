import { useState } from 'react';
import { View } from 'react-native';
import { Button, Channel, MessageComposer, MessageList, Thread, ThreadList } from '../../chat';
import type { ChatThread } from '../../clients/chat';
import { ChatHost, useNamedChannel } from './shell/ChatHost';
import type { HostProps } from './shell/signIn';

type Place = 'Chat' | 'Threads' | ChatThread;

function Screen({ params, place, setPlace }: HostProps & { place: Place; setPlace: (place: Place) => void }) {
  const channel = useNamedChannel(params);
  if (place === 'Threads') return <ThreadList onThreadSelect={setPlace} />;
  const conversation = (
    <>
      <MessageList onThreadSelect={setPlace} />
      <MessageComposer />
    </>
  );
  return place === 'Chat' ? (
    <Channel channel={channel} shouldRenderAttachmentPicker={false}>
      {conversation}
    </Channel>
  ) : (
    <Thread shouldRenderAttachmentPicker={false} thread={place}>
      {conversation}
    </Thread>
  );
}

/** The chat `cid` and the list of threads, each behind a button. Both open threads. */
export default function Threads(props: HostProps) {
  const [place, setPlace] = useState<Place>('Chat');
  return (
    <ChatHost {...props}>
      <View style={{ flexDirection: 'row' }}>
        {(['Chat', 'Threads'] as const).map((name) => (
          <View key={name} style={{ flex: 1 }}>
            <Button label={name} onPress={() => setPlace(name)} type="ghost" variant="primary" />
          </View>
        ))}
      </View>
      <Screen {...props} place={place} setPlace={setPlace} />
    </ChatHost>
  );
}
