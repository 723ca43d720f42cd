/*
 * Turns a chat message, or the state of a call that rings, into the kind, title and texts of a
 * push. For a message, `body` stays generic and the content travels in `words`, clipped like the
 * title. `at` and `keepSeconds` are left out here.
 */
import type { AttachmentRecord, CallRecord, MessageRecord, RingState } from '../../clients/protocol';
import type { ChannelRow } from '../messaging/channels/records';
import type { Letter } from './Push';

type Wording = Omit<Letter, 'at' | 'keepSeconds'>;

/** More than a notification shows, and twice this stays within the 4 KB that a push may have. */
const MAX_CHARACTERS = 240;

const ATTACHMENTS = new Map([
  ['image', 'Photo'],
  ['giphy', 'Photo'],
  ['video', 'Video'],
  ['voiceRecording', 'Voice message'],
]);

function clip(text: string) {
  // Spread by code points, so that the cut cannot fall inside a surrogate pair: 241 of them become
  // 240 and an ellipsis.
  const characters = [...text.trim()];
  return characters.slice(0, MAX_CHARACTERS).join('') + (characters.length > MAX_CHARACTERS ? '…' : '');
}

function describe([first, ...others]: AttachmentRecord[]) {
  if (!first) return '';
  // With `||` an empty title falls through to 'File' too. An unlisted type titled a.pdf, with two
  // more behind it, gives 'a.pdf and 2 more'.
  const name = ATTACHMENTS.get(first.type ?? '') ?? (first.title || 'File');
  return others.length > 0 ? `${name} and ${others.length} more` : name;
}

export function wordMessage(message: MessageRecord, sender: string, { pair, name }: ChannelRow): Wording {
  const { text, poll, attachments = [] } = message;
  return {
    kind: 'message',
    title: clip(pair ? sender : `${sender} in ${name || 'a group'}`),
    body: 'New message',
    words: clip(text?.trim() || (poll ? `Poll: ${poll.name}` : describe(attachments))),
  };
}

export function wordRing({ created_by, settings, members }: CallRecord, state: RingState): Wording {
  const title = created_by.name ?? 'Someone';
  const call = `${members.length > 2 ? 'group ' : ''}${settings.video.camera_default_on ? 'video' : 'voice'} call`;
  if (state === 'ringing') return { kind: 'ring', title, body: `Incoming ${call}` };
  if (state === 'missed') return { kind: 'missed', title, body: `Missed ${call}` };
  return { kind: 'settled', title, body: state === 'rejected' ? 'Call declined' : 'Call answered' };
}
