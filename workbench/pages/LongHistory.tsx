/*
 * Opens a long chat at its first unread message, with transitions switched off, and adds two
 * buttons that make Ben write or type. The buttons act on the fake service.
 */
import { use, useState } from 'react';
import { View } from 'react-native';
import { Button, Channel, MessageList, noTransitions, primitives, WithAnimations } from '../../chat';
import { useFakeChat } from '../fakeChat';
import { addLongChat } from '../longChat';

export default function LongHistory() {
  const { open, service } = useFakeChat();
  // This runs while rendering, so it must bear being called again with the same service.
  const cid = addLongChat(service);
  // Suspends the page until the channel is open. `open` has to return the same promise for the
  // same `cid`, or each render would wait anew.
  const channel = use(open(cid));
  const [isTyping, setTyping] = useState(false);

  function toggleTyping() {
    service.type(cid, 'ben', !isTyping);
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
          <Action label="Ben writes" onPress={() => service.say(cid, 'ben', 'One more thing')} />
          <Action label={isTyping ? 'Ben stops' : 'Ben types'} onPress={toggleTyping} />
        </View>
      </Channel>
    </WithAnimations>
  );
}

/**
 * Equal flex splits the row evenly, so a button keeps its width when its label changes.
 */
function Action({ label, onPress }: { label: string; onPress: () => void }) {
  return (
    <View style={{ flex: 1 }}>
      <Button label={label} onPress={onPress} size="md" type="outline" variant="secondary" />
    </View>
  );
}
