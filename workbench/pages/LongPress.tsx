/*
 * Adds messages to the family chat that are worth holding down: one too tall for the window, one
 * with reactions, and an own one at the end. The channel below then shows them.
 */
import { useEffect } from 'react';
import { Channel, MessageComposer, MessageList } from '../../chat';
import { FAMILY_CID, type FakeService, ME } from '../../clients/chat/testing';
import { useFakeChannel, useFakeChat } from '../fakeChat';

const SHOPPING = Array.from({ length: 45 }, (_, line) => `Thing ${line + 1} to buy`).join('\n');

function addMessages(service: FakeService) {
  service.say(FAMILY_CID, 'rose', `Taller than the window:\n${SHOPPING}`);
  const { id } = service.say(FAMILY_CID, 'ben', 'Press a reaction to see who gave it');
  // Four people give three kinds of reaction, because two of them chose 'love'. The user is the
  // key, so each can appear once.
  for (const [user, type] of Object.entries({
    [ME.id]: 'love',
    max: 'U+1F973',
    otto: 'love',
    rose: 'like',
  })) {
    service.react(id, user, type);
  }
  service.say(FAMILY_CID, ME.id, 'Hold a message, or click it with the right button');
}

export default function LongPress() {
  const { service } = useFakeChat();
  const channel = useFakeChannel();
  useEffect(() => addMessages(service), [service]);
  return (
    <Channel channel={channel}>
      <MessageList />
      <MessageComposer />
    </Channel>
  );
}
