/*
 * Shows link previews inside messages, with and without a picture, and in the compact form that is
 * drawn outside a message. `STATES` supplies the message rows, and the compact cards are passed to
 * `MessageStates` as children.
 */
import { URLPreviewCompact } from '../../chat';
import { makeAttachment } from '../../clients/chat/testing';
import { MessageStates, onBothSides, type Row } from '../MessageStates';
import { State } from '../States';

const { link } = makeAttachment;

/**
 * The long description is 180 letters without a space, so it offers no word break to wrap at. The
 * last row is written out instead of using `link`, which keeps that helper's defaults out of it.
 */
const STATES: Record<string, Row[]> = {
  'With a picture': onBothSides({ attachments: [link()], text: 'Try https://recipes.example/apple-pie' }),
  'Without one': onBothSides({
    attachments: [link({ image_url: undefined })],
    text: 'recipes.example/apple-pie',
  }),
  'Long texts': [
    {
      attachments: [
        link({
          image_url: undefined,
          og_scrape_url: `https://recipes.example/${'apple-pie/'.repeat(8)}`,
          text: 'Pie'.repeat(60),
          title: 'The very best apple pie that our grandmother ever baked',
        }),
      ],
      text: '',
    },
  ],
  'A video, and only an address': [
    { attachments: [link({ type: 'video' })], text: '' },
    { attachments: [{ title_link: 'https://recipes.example', type: 'image' }], text: '' },
  ],
};

export default function LinkCards() {
  return (
    <MessageStates states={STATES}>
      <State name="Compact">
        <URLPreviewCompact attachment={link()} />
        <URLPreviewCompact attachment={link({ image_url: undefined, text: undefined })} />
      </State>
    </MessageStates>
  );
}
