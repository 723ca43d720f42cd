/*
 * Shows file attachments in messages: alone, with a text, during an upload and of a type the chat
 * does not know. The icons for a range of file types follow as one more state.
 */
import { FileIcon } from '../../chat';
import { makeAttachment, makeLocalAttachment, people } from '../../clients/chat/testing';
import { MessageStates, onBothSides, type Row } from '../MessageStates';
import { State } from '../States';
import { useStandingUploads } from '../useStandingUploads';

const { file } = makeAttachment;

/**
 * The last type does not exist, so it shows the icon for files that match nothing else.
 */
const TYPES = [
  'application/pdf',
  'application/msword',
  'application/vnd.ms-excel',
  'application/vnd.ms-powerpoint',
  'application/zip',
  'audio/mpeg',
  'video/mp4',
  'text/plain',
  'unheard/of',
];

/**
 * Made once at module level because `UPLOADS` and the `Uploading` message must hold the same two
 * attachments; separate copies would not belong together.
 */
const running = makeLocalAttachment('uploading', {
  name: 'first-steps.mp4',
  size: 50_000_000,
  type: 'video/mp4',
});
const waiting = makeLocalAttachment('uploading', { name: 'Tickets.pdf', type: 'application/pdf' });
/**
 * The first upload is given 40 and the second no number, so the page shows one under way beside
 * one that has yet to start.
 */
const UPLOADS: Parameters<typeof useStandingUploads>[0] = [[running, 40], [waiting]];

/**
 * `Uploading` is written out rather than passed through `onBothSides`, since only the sender has a
 * message that is still being sent.
 */
const STATES: Record<string, Row[]> = {
  Alone: onBothSides({ attachments: [file()] }),
  'With a text': onBothSides({
    attachments: [
      file({ title: 'Everything that we have to pack for the trip to the mountains, and more.pdf' }),
    ],
    text: 'Please print this',
  }),
  Uploading: [{ attachments: [running, waiting], status: 'sending', text: '', user: people.anna }],
  Unsupported: onBothSides({ attachments: [{ type: 'hologram' }] }),
};

export default function AttachedFiles() {
  useStandingUploads(UPLOADS);
  return (
    <MessageStates states={STATES}>
      <State name="Icons" row>
        {TYPES.map((type) => (
          <FileIcon key={type} mimeType={type} />
        ))}
      </State>
    </MessageStates>
  );
}
