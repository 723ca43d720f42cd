import { use, useState } from 'react';
import { View } from 'react-native';
import { Button, Channel, MessageList, noTransitions, primitives, WithAnimations } from '../../chat';
import { type FakeService, fillHistory, makeAttachment } from '../../clients/chat/testing';
import { useFakeChat } from '../fakeChat';

const CID = 'messaging:long-history';
const READ = 2500;
const UNREAD = 40;

/** Read small talk with a reaction here and there, and then unread news that quotes its far past. */
function addLongChat(service: FakeService) {
  service.addChat({ id: 'long-history', name: 'Long history', with: ['ben', 'rose', 'zoe'] });
  const history = fillHistory(service, CID, READ);
  for (const { id } of history.filter((_, index) => index % 11 === 0)) service.react(id, 'rose', 'love');
  for (let index = 0; index < UNREAD; index++) {
    service.say(CID, index % 4 ? 'ben' : 'zoe', {
      attachments: index % 9 === 4 ? [makeAttachment.image()] : [],
      quoted_message_id: index % 10 === 1 ? history[index * 50]?.id : undefined,
      text: `News ${index + 1}`,
    });
  }
}

const prepared = new WeakSet<FakeService>();

export default function LongHistory() {
  const { open, service } = useFakeChat();
  if (!prepared.has(service)) addLongChat(service);
  prepared.add(service);
  const channel = use(open(CID));
  const [isTyping, setTyping] = useState(false);

  function toggleTyping() {
    service.type(CID, 'ben', !isTyping);
    setTyping(!isTyping);
  }

  return (
    <WithAnimations overrides={noTransitions}>
      <Channel
        additionalKeyboardAvoidingViewProps={{ style: { flex: 1, minHeight: 0 } }}
        channel={channel}
        initialScrollToFirstUnreadMessage
      >
        <MessageList />
        <View style={{ flexDirection: 'row', gap: primitives.spacingXs, padding: primitives.spacingXs }}>
          <Action label="Ben writes" onPress={() => service.say(CID, 'ben', 'One more thing')} />
          <Action label={isTyping ? 'Ben stops' : 'Ben types'} onPress={toggleTyping} />
        </View>
      </Channel>
    </WithAnimations>
  );
}

function Action({ label, onPress }: { label: string; onPress: () => void }) {
  return (
    <View style={{ flex: 1 }}>
      <Button label={label} onPress={onPress} size="md" type="outline" variant="secondary" />
    </View>
  );
}
