/*
 * Shows animated images as messages: sent, still waiting for a choice, of unknown size, and
 * failing to load.
 */
import type { MessageAttachment } from '../../clients/chat';
import { makeAttachment } from '../../clients/chat/testing';
import { MessageStates, onBothSides, type Row } from '../MessageStates';

const url = makeAttachment.image({ height: 150, seed: 2, width: 200 }).image_url ?? '';
const sent: MessageAttachment = {
  giphy: { fixed_height: { height: '150', url, width: '200' } },
  thumb_url: url,
  type: 'giphy',
};
const actions = ['Send', 'Shuffle', 'Cancel'].map((text) => ({ name: 'choice', text, value: text }));

/**
 * `onBothSides` puts the received copy first, so `slice(1)` leaves only the sender's, the one with
 * the choices. `data:,` holds no picture and therefore fails without a network.
 */
const STATES: Record<string, Row[]> = {
  Sent: onBothSides({ attachments: [sent] }),
  'Before it is sent': onBothSides({ attachments: [{ ...sent, actions }] }).slice(1),
  'Of unknown size, and failed': [url, 'data:,'].map((image_url) => ({
    attachments: [{ image_url, type: 'imgur' }],
    text: '',
  })),
};

export default function AnimatedImages() {
  return <MessageStates states={STATES} />;
}
