import { useMemo } from 'react';
import type { ChatChannel } from '../../../clients/chat';
import { useStateStore } from '../../root/useStateStore';

const selectText = ({ text }: { text: string }) => text;
const selectAttachments = <Attachment>({ attachments }: { attachments: Attachment[] }) => ({ attachments });

/** What stands unsent in the channel's composer, shaped like a message. A quote alone is no draft. */
export function useChannelPreviewDraftMessage({ channel }: { channel: ChatChannel }) {
  const composer = channel.messageComposer;
  const text = useStateStore(composer.textComposer.state, selectText);
  const { attachments } = useStateStore(composer.attachmentManager.state, selectAttachments);
  return useMemo(
    () =>
      text.trim() || attachments.length ? { attachments, custom: {}, id: composer.id, text } : undefined,
    [attachments, composer, text],
  );
}
