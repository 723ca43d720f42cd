/*
 * Derives from a message what its bubble has to draw: the grouped attachments, the blocks in their
 * order and a few flags about the whole. Grouping has a memo of its own, so a new record that
 * carries the same attachments array isn't grouped again. The second memo joins the groups with
 * the text, the quote and the AI check.
 */
import { useMemo } from 'react';
import type { Message } from '../../../clients/chat';
import { useChatContext } from '../../root/contexts/ChatContext';
import type { MessageContentType } from '../../root/contexts/MessagesContext';
import { isVideoPlayerAvailable } from '../../root/native/NativeHandlers';
import { hasOnlyEmojis } from '../helpers/text';
import { groupAttachments, hasBlock } from './messageContent';

/** What the bubble of a message holds: its attachments by group, and those blocks of `order` that it has. */
export function useMessageContent(message: Message, order: readonly MessageContentType[]) {
  const { isMessageAIGenerated } = useChatContext();
  // For a deleted message every result below is computed as if nothing had been attached.
  const attachments = message.type === 'deleted' ? undefined : message.attachments;
  const groups = useMemo(() => groupAttachments(attachments, isVideoPlayerAvailable()), [attachments]);

  return useMemo(() => {
    const { quoted_message, text = '' } = message;
    const hasAttachmentActions = Boolean(attachments?.some(({ actions }) => actions?.length));
    const content = {
      ...groups,
      hasAttachmentActions,
      isAIGenerated: isMessageAIGenerated(message),
      message,
    };
    // One emoji as text gives `onlyEmojis`, but the same emoji beside one image doesn't, since the
    // sum is then 1.
    const hasCards = groups.files.length + groups.images.length + groups.otherAttachments.length > 0;
    return {
      ...groups,
      hasAttachmentActions,
      messageContentOrder: order.filter((block) => hasBlock(block, content)),
      messageHasOnlySingleAttachment: !text && !quoted_message && attachments?.length === 1,
      onlyEmojis: !hasCards && hasOnlyEmojis(text),
    };
  }, [attachments, groups, isMessageAIGenerated, message, order]);
}
