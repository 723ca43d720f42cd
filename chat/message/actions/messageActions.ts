/*
 * Chooses the default entries of a message's menu by running through a list of conditions. The
 * list's order is the menu's order, and the result holds the caller's own entries from params.
 */
import { FileTypes, type Message } from '../../../clients/chat';
import type { MessageActionsChooser, MessageActionType } from '../../root/contexts/messageActionTypes';
import { isClipboardAvailable } from '../../root/native/NativeHandlers';

const FOR_A_FAILED_MESSAGE: MessageActionType[] = ['deleteMessage', 'editMessage', 'retry'];

/**
 * One animated picture among several attachments is enough to rule out editing, as is a poll.
 */
const isEditable = ({ attachments, poll_id }: Message) =>
  !poll_id && !attachments?.some(({ type }) => type === FileTypes.Giphy || type === FileTypes.Imgur);

/** The default chooser: the entries that fit the message and what the user may do, in the menu's order. */
export const messageActions: MessageActionsChooser = (params) => {
  const { error, isMyMessage: mine, isThreadMessage, message, ownCapabilities: may } = params;
  // Conditions count by truthiness, so a message's text or an absent capability can stand here as
  // it is.
  const conditions: [MessageActionType, unknown][] = [
    ['retry', error && mine],
    ['threadReply', may.sendReply && !isThreadMessage],
    ['quotedReply', may.quoteMessage],
    ['pinMessage', may.pinMessage && !message.pinned],
    ['unpinMessage', may.pinMessage && message.pinned],
    ['editMessage', (mine ? may.updateOwnMessage : may.updateAnyMessage) && isEditable(message)],
    ['copyMessage', isClipboardAvailable() && message.text],
    ['markUnread', may.readEvents && !isThreadMessage && !mine],
    ['banUser', !mine && may.banChannelMembers],
    ['deleteMessage', mine ? may.deleteOwnMessage : may.deleteAnyMessage],
    ['flagMessage', !mine && may.flagMessage],
    ['muteUser', !mine],
    ['blockUser', !mine],
  ];
  // A failed message has to pass both tests: an own one offers "retry", and "editMessage" and
  // "deleteMessage" only with the capabilities for them.
  return conditions
    .filter(([type, holds]) => holds && (!error || FOR_A_FAILED_MESSAGE.includes(type)))
    .map(([type]) => params[type]);
};
