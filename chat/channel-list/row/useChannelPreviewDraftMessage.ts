/*
 * Turns what a chat's composer holds unsent into one draft object, or undefined when there is
 * none. Memoized, so its identity lasts until the text, the attachments or the composer change.
 */
import { useMemo } from 'react';
import type { ChatChannel, MessageComposer } from '../../../clients/chat';
import { useStateStore } from '../../root/useStateStore';

const selectText = ({ text }: { text: string }) => text;
const selectAttachments = <Attachment>({ attachments }: { attachments: Attachment[] }) => ({ attachments });

/** What stands unsent in a composer, shaped like a message. A quote alone is no draft. */
export function useComposerDraft(composer: MessageComposer) {
  const text = useStateStore(composer.textComposer.state, selectText);
  const { attachments } = useStateStore(composer.attachmentManager.state, selectAttachments);
  // Text of spaces alone counts as empty, but a draft keeps its text untrimmed.
  return useMemo(
    () =>
      text.trim() || attachments.length ? { attachments, custom: {}, id: composer.id, text } : undefined,
    [attachments, composer, text],
  );
}

export const useChannelPreviewDraftMessage = ({ channel }: { channel: ChatChannel }) =>
  useComposerDraft(channel.messageComposer);
