/*
 * Plays a chat with an assistant whose answer arrives piece by piece. The AI state on the fake
 * service drives it all: the button sets `thinking`, a timer moves it on to `generating`, and the
 * full answer sets it back to `idle`. `Assistant` reads that state through `useAIState`, so a
 * change from elsewhere, such as a stop, also ends the running timer.
 */
import { useEffect, useMemo } from 'react';
import {
  AITypingIndicatorView,
  Button,
  Channel,
  ChatProvider,
  MessageComposer,
  MessageList,
  useAIState,
  useChatContext,
} from '../../chat';
import type { ChatChannel, Message } from '../../clients/chat';
import { FAMILY_CID } from '../../clients/chat/testing';
import { useFakeChannel, useFakeChat } from '../fakeChat';

const THINKING_MS = 1500;
const PART_MS = 300;
const PART_LETTERS = 24;
const ANSWER = `For **six people** you need:

- 500 g flour
- 1 l milk
- 6 eggs

\`\`\`
mix
rest 20 min
fry
\`\`\`

Serve them warm, with apples and a little cinnamon. 🥞`;

/**
 * Goes by the prefix that `Assistant` gives to its ids; the two must stay alike, or the answers
 * count as ordinary messages.
 */
const isMessageAIGenerated = ({ id }: Message) => id.startsWith('answer-');

/** Plays an assistant that thinks, writes, and falls silent when it is stopped. */
function Assistant({ channel }: { channel: ChatChannel }) {
  const { service } = useFakeChat();
  const { aiState } = useAIState(channel);

  useEffect(() => {
    if (aiState !== 'thinking') return;
    const timer = setTimeout(() => service.setAIState(FAMILY_CID, 'generating'), THINKING_MS);
    // Leaving `thinking` early clears the timer, so a stopped assistant does not begin to write
    // after all.
    return () => clearTimeout(timer);
  }, [aiState, service]);

  useEffect(() => {
    if (aiState !== 'generating') return;
    // The first 24 letters go out as a new message, and each further step edits that same message
    // to 48, 72 and so on. The effect starts anew for each answer, and so does the count.
    let length = PART_LETTERS;
    const { id } = service.say(FAMILY_CID, 'otto', {
      id: `answer-${Date.now()}`,
      text: ANSWER.slice(0, length),
    });
    const timer = setInterval(() => {
      length += PART_LETTERS;
      service.edit(id, { text: ANSWER.slice(0, length) });
      // `slice` stops at the end of the text, so the last step needs no trimming. Going idle then
      // runs the cleanup, which stops the interval.
      if (length >= ANSWER.length) service.setAIState(FAMILY_CID, 'idle');
    }, PART_MS);
    return () => clearInterval(timer);
  }, [aiState, service]);

  return (
    <Button
      disabled={aiState !== 'idle'}
      label="Ask for a recipe"
      onPress={() => service.setAIState(FAMILY_CID, 'thinking')}
      type="ghost"
      variant="primary"
    />
  );
}

export default function AIAnswer() {
  const channel = useFakeChannel();
  const chat = useChatContext();
  // Keeps the rest of the chat's context and adds the test for answers. The provider has to stand
  // around `Channel`, so that the list inside it sees the addition.
  const marking = useMemo(() => ({ ...chat, isMessageAIGenerated }), [chat]);
  return (
    <ChatProvider value={marking}>
      <Channel channel={channel}>
        <Assistant channel={channel} />
        <MessageList />
        <AITypingIndicatorView />
        <MessageComposer />
      </Channel>
    </ChatProvider>
  );
}
