/*
 * Keeps in a ref the message record that is being drawn, and swaps it only for one that would look
 * different. Whatever is memoized on the record therefore survives updates that change nothing
 * visible.
 */
import { useRef } from 'react';
import type { Message } from '../../../clients/chat';
import type { MessagesContextValue } from '../../root/contexts/MessagesContext';
import { checkMessageEquality } from '../helpers/messageEquality';

type AttachmentTest = MessagesContextValue['isAttachmentEqual'];

function drawsTheSame(shown: Message, next: Message, isAttachmentEqual: AttachmentTest) {
  if (shown === next) return true;
  if (!checkMessageEquality(shown, next)) return false;
  // Attachments are compared pair by pair at the same index. Without an `isAttachmentEqual` every
  // pair passes, and `checkMessageEquality` alone decides.
  return (shown.attachments ?? []).every((attachment, index) => {
    const other = next.attachments?.[index];
    return !isAttachmentEqual || !other || isAttachmentEqual(attachment, other);
  });
}

/** The record to draw. It stays the identical one while newer ones would draw the same, and while frozen. */
export function useShownMessage(message: Message, isFrozen: boolean, isAttachmentEqual: AttachmentTest) {
  const shown = useRef(message);
  // While frozen, newer records are passed over, not queued: the first render after that compares
  // with the latest one.
  if (!isFrozen && !drawsTheSame(shown.current, message, isAttachmentEqual)) shown.current = message;
  return shown.current;
}
