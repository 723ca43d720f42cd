/*
 * Fills a chat of its own with three polls and shows it without a composer. The polls are made
 * through the fake service before the channel is looked up.
 */
import { useState } from 'react';
import { Channel, MessageList } from '../../chat';
import { type FakeService, people } from '../../clients/chat/testing';
import { useFakeChannel, useFakeChat } from '../fakeChat';

const CID = 'messaging:polls';

function addPolls(service: FakeService) {
  // The service can outlive the page, so a second visit finds the chat and adds nothing.
  if (service.chats.has(CID)) return;
  const { polls } = service;
  const everybody = Object.keys(people);
  service.addChat({ id: 'polls', with: everybody.filter((id) => id !== 'anna') });

  // The vote is cast while the poll is still open, and closing it comes last.
  const ended = polls.ask(CID, 'rose', { name: 'Who brings the cake?', options: ['Otto', 'Zoe'] });
  polls.vote(ended, 'ben', 'option-1');
  polls.update(ended, { is_closed: true });

  const secret = polls.ask(CID, 'anna', { voting_visibility: 'anonymous', allow_answers: true });
  for (const id of ['anna', 'ben']) polls.vote(secret, id, 'option-0');
  polls.comment(secret, 'ben', 'Anything but soup');

  const trip = polls.ask(CID, 'ben', {
    name: 'Where shall we go in the summer holidays?',
    options: [
      'The sea',
      'That little house in the hills where we stayed two years ago',
      'Paris',
      'Rome',
      'The lake',
      'Camping',
      'Home',
    ],
    allow_answers: true,
    allow_user_suggested_options: true,
    enforce_unique_vote: false,
    max_votes_allowed: 2,
  });
  // Everybody includes Rose, so her vote below is her second. That takes up the limit of two, and
  // it needs `enforce_unique_vote` to be off.
  for (const id of everybody) polls.vote(trip, id, 'option-0');
  polls.vote(trip, 'rose', 'option-1');
  polls.comment(trip, 'rose', 'The stairs are too steep for Otto, though.');
  polls.comment(trip, 'anna', 'I can drive.');
}

/** An ended poll, an own anonymous one, and one with everything. Their buttons open all the dialogs. */
export default function Polls() {
  const { service } = useFakeChat();
  // The initializer runs during the first render, before `useFakeChannel` below asks for the chat.
  // An effect would come too late for that. The state itself is not used.
  useState(() => addPolls(service));
  return (
    <Channel channel={useFakeChannel(CID)} shouldRenderAttachmentPicker={false}>
      <MessageList />
    </Channel>
  );
}
