/*
 * Shows the small parts that surround messages in a channel, such as dates, unread marks, system
 * messages and the typing indicator. They share one Channel, from which those without props take
 * what they show. A hook keeps several people typing in the family chat for as long as the page is
 * open.
 */
import { useEffect } from 'react';
import {
  Channel,
  InlineDateSeparator,
  InlineLoadingMoreIndicator,
  InlineUnreadIndicator,
  MessageSystem,
  NetworkDownIndicator,
  ScrollToBottomButton,
  StickyHeader,
  TypingIndicator,
  TypingIndicatorContainer,
  UnreadMessagesNotification,
} from '../../chat';
import { FAMILY_CID, makeMessage } from '../../clients/chat/testing';
import { useFakeChannel, useFakeChat } from '../fakeChat';
import { State, States } from '../States';

/**
 * A day is 86,400,000 ms. With 0, 1 and 40 the separators cover today, yesterday and a date well
 * over a month back.
 */
const daysAgo = (days: number) => new Date(Date.now() - days * 86_400_000);
/**
 * Made once for the module, so the ids that serve as keys stay the same between renders.
 */
const SYSTEM_MESSAGES = [
  'Ben added Zoe',
  'Grandma Rose changed the name of this chat to "Sunday lunch at the cabin"',
].map((text) => makeMessage({ text, type: 'system' }));

/**
 * Relies on the channel of the page being the family chat, since the typing is sent there.
 */
function useEveryoneTyping() {
  const { service } = useFakeChat();
  useEffect(() => {
    const type = () => {
      for (const id of ['ben', 'rose', 'otto', 'zoe', 'max']) service.type(FAMILY_CID, id);
    };
    // The first round is sent at once, because setInterval would wait two seconds before its own.
    type();
    const timer = setInterval(type, 2000);
    // Without this, every visit would leave another timer running on the service.
    return () => clearInterval(timer);
  }, [service]);
}

/**
 * With markReadOnMount off, opening the page doesn't mark the channel as read, which would take
 * away the ground for the unread notice.
 */
export default function ChannelPieces() {
  const channel = useFakeChannel();
  useEveryoneTyping();
  return (
    <Channel channel={channel} markReadOnMount={false}>
      <States>
        <State name="Days, and the floating date" row>
          {[0, 1, 40].map((days) => (
            <InlineDateSeparator date={daysAgo(days)} key={days} />
          ))}
          <StickyHeader date={daysAgo(3)} />
        </State>
        <State edgeToEdge name="Unread separator">
          <InlineUnreadIndicator unreadCount={2} />
        </State>
        <State name="System messages">
          {SYSTEM_MESSAGES.map((message) => (
            <MessageSystem key={message.id} message={message} />
          ))}
        </State>
        <State edgeToEdge name="Typing">
          <TypingIndicatorContainer>
            <TypingIndicator />
          </TypingIndicatorContainer>
        </State>
        <State name="Unread notice, and the way to the newest message" row>
          <UnreadMessagesNotification />
          <ScrollToBottomButton />
        </State>
        <State name="Loading a page">
          <InlineLoadingMoreIndicator loadingMore />
        </State>
        <State edgeToEdge height={32} name="Network strip (switch the network off)">
          <NetworkDownIndicator />
        </State>
      </States>
    </Channel>
  );
}
