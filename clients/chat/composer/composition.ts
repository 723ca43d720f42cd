import { type MessageContent, nowNs, type Whole } from '../../protocol';
import { generateRandomId } from '../../shared';
import { isScrapedContent } from '../attachments';
import type { Outgoing } from '../messages/MessageOperations';
import { type Message, MessageStatusTypes } from '../records';
import { needsUpload } from '../uploads/localAttachment';
import type { DraftContent } from './DraftSync';
import type { MessageComposer } from './MessageComposer';
import type { MentionFields } from './mentions';

/** What a composer takes in: a message that is to be edited, or a draft. */
export type Composition = MentionFields &
  Pick<Message, 'text' | 'attachments' | 'quoted_message' | 'show_in_channel'>;

/** The place, a poll's form and what was just typed say these. */
type NotWritten = 'parent_id' | 'poll_id' | 'mentioned_group_ids';
export type Written = Pick<Message, Exclude<keyof MessageContent & keyof Message, NotWritten>>;

/** Fields are named also without a value, so that an edit takes away what was removed: except groups, whose names no message tells. */
function composedFields(composer: MessageComposer): Composition & Whole<Written> {
  const { textComposer, attachmentManager, linkPreviewsManager, quotedMessage } = composer;
  const text = textComposer.fullText.trim();
  const { mentioned_users, mentioned_channel, mentioned_here, mentioned_roles, ...groups } =
    textComposer.mentionFields;
  const isForChannelToo = Boolean(composer.threadId) && composer.state.getLatestValue().showReplyInChannel;
  return {
    text,
    attachments: [...attachmentManager.sendable, ...linkPreviewsManager.attachmentsFor(text)],
    quoted_message: quotedMessage,
    quoted_message_id: quotedMessage?.id,
    show_in_channel: isForChannelToo || undefined,
    mentioned_users,
    mentioned_channel,
    mentioned_here,
    mentioned_roles,
    ...groups,
  };
}

/** The part of a text that fits into one message, ended between two words where it can be, and the rest. */
export function splitText(text: string, limit = Number.POSITIVE_INFINITY): [first: string, rest: string] {
  if (text.length <= limit) return [text, ''];
  const gap = text.slice(0, limit + 1).search(/\s\S*$/);
  // Without a word's end nearby it is no ordinary text, but a letter of two halves stays whole.
  const end = gap > limit / 2 ? gap : limit - Number(/[\uD800-\uDBFF]/.test(text.charAt(limit - 1)));
  return [text.slice(0, end).trimEnd(), text.slice(end).trimStart()];
}

export function composeMessage(composer: MessageComposer): Message {
  const now = nowNs();
  return {
    id: generateRandomId(),
    cid: composer.channel.cid ?? '',
    type: 'regular',
    status: MessageStatusTypes.SENDING,
    user: composer.client.user,
    parent_id: composer.threadId,
    created_at: now,
    updated_at: now,
    ...composedFields(composer),
  };
}

/** It has its poll's id, so that a form submitted again after a failure retries the message that is in the list. */
export function composePollMessage(composer: MessageComposer, id: string): Message {
  const held = composer.channel.messages.get(id)?.message;
  return held ?? { ...composeMessage(composer), id, poll_id: id };
}

export function composeEdit(composer: MessageComposer, edited: Message): Message {
  return { ...edited, ...composedFields(composer) };
}

/** Nothing while there is nothing worth keeping. Another phone can do nothing with a file that is only on this one. */
export function composeDraft(composer: MessageComposer): MessageContent | undefined {
  const message = composeMessage(composer);
  const attachments = message.attachments?.filter((attachment) => !needsUpload(attachment));
  if (!message.text && !attachments?.length && !message.quoted_message) return undefined;
  const text = composer.textComposer.fullText;
  return composer.client.hydrator.content({ ...message, text, attachments });
}

/** The draft beside the files that are only on this phone. */
export function readDraft(composer: MessageComposer, draft: DraftContent | undefined): Composition {
  const { hydrator } = composer.client;
  const { members } = composer.channel.state;
  const { attachments = [], mentioned_user_ids = [], ...content } = draft?.message ?? {};
  const onlyHere = composer.attachmentManager.attachments.filter(needsUpload);
  return {
    ...content,
    attachments: [...hydrator.attachments(attachments), ...onlyHere],
    mentioned_users: mentioned_user_ids.flatMap((id) => members[id]?.user ?? []),
    quoted_message: draft?.quoted_message && hydrator.message(draft.quoted_message),
  };
}

/** The message with what it still waits for. To be called before the composer is emptied, which forgets its links. */
export function toOutgoing(composer: MessageComposer, localMessage: Message): Outgoing {
  const lateCard = composer.linkPreviewsManager.lateCardFor(localMessage.text ?? '');
  return {
    localMessage,
    prepare: async (message) => {
      const ready = await composer.client.uploadManager.finishUploads(message);
      const { attachments = [] } = ready;
      const card = attachments.some(isScrapedContent) ? undefined : await lateCard;
      return card ? { ...ready, attachments: [...attachments, card] } : ready;
    },
  };
}
