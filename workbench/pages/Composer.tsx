/*
 * Shows the message composer in its main states, from empty to one that may not send. Each stage
 * is a record that ComposerStage receives as props, and its prepare step puts text, a quote, an
 * edit or a command into the composer.
 */
import { makeAttachment, makeMessage, people } from '../../clients/chat/testing';
import { ComposerStage, type ComposerStageProps, type } from '../ComposerStage';
import { States } from '../States';

const LONG =
  'We leave on Friday after school and should be with you by eight. Rose wants the room under the roof, Otto brings the cake, and I still have to find the key of the boat house. Shall we bring anything else?';

/**
 * The names also serve as React keys, so they must differ.
 */
const STAGES: ComposerStageProps[] = [
  { name: 'Empty' },
  { name: 'One line', prepare: type('See you on Sunday') },
  { name: 'More than it can hold', prepare: type(LONG) },
  {
    name: 'Answering',
    prepare: (composer) =>
      composer.setQuotedMessage(makeMessage({ attachments: [makeAttachment.image()], text: LONG })),
  },
  {
    name: 'Editing',
    // The message gets the cid of this stage's channel and Anna as its author, so that it belongs
    // to the chat being edited.
    prepare: ({ channel }, api) => api.setEditingState(makeMessage({ cid: channel.cid, user: people.anna })),
  },
  { name: 'A link', prepare: type('https://recipes.example/apple-pie') },
  { name: 'A command', prepare: ({ textComposer }) => textComposer.setCommand({ id: 'mute', name: 'mute' }) },
  {
    name: 'Slow mode',
    chat: { cooldown: 120 },
    // A cooldown needs a message to count from, so Anna sends one. The void drops the message that
    // say returns.
    prepare: ({ channel }, _, service) => void service.say(channel.cid ?? '', people.anna.id, 'Hello'),
  },
  { name: 'Floating', headroom: 90, props: { messageInputFloating: true } },
  { name: 'May not send', chat: { own_capabilities: [] } },
];

export default function Composer() {
  return (
    <States>
      {STAGES.map((stage) => (
        <ComposerStage key={stage.name} {...stage} />
      ))}
    </States>
  );
}
