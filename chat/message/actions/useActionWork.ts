/*
 * Gives each menu entry the function that runs when it is chosen. Most are built by one helper
 * that calls the app's observer and then the kit's handler, both for the message of the current
 * render. Banning, muting and sending again are written out because their promises are handed
 * back, and blocking because it may ask first.
 */
import type { Message } from '../../../clients/chat';
import { useChatContext } from '../../root/contexts/ChatContext';
import { useMessageContext } from '../../root/contexts/MessageContext';
import { useMessagesContext } from '../../root/contexts/MessagesContext';
import type { MessageActionType } from '../../root/contexts/messageActionTypes';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { askToBlock } from '../../root/questions';
import { isUserBlocked } from './handlers';

/**
 * The check against Message makes a renamed field show up as a type error here.
 */
const RESERVED_FIELDS = new Set<string>([
  'created_at',
  'deleted_at',
  'latest_reactions',
  'message_text_updated_at',
  'own_reactions',
  'pinned',
  'pinned_by',
  'reaction_groups',
  'reply_count',
  'type',
  'updated_at',
  'user',
] satisfies (keyof Message)[]);

/** A copy without the fields that the service sets itself. */
const removeReservedFields = (message: Message): Partial<Message> =>
  Object.fromEntries(Object.entries(message).filter(([field]) => !RESERVED_FIELDS.has(field)));

/** What each entry of the menu does: it tells the app's observer, then runs the kit's handler. */
export function useActionWork(): Record<MessageActionType, () => unknown> {
  const { client } = useChatContext();
  const { message, messageActionHandlers: handlers, onOpenThread } = useMessageContext();
  const observers = useMessagesContext();
  const { t } = useTranslationContext();
  const { user } = message;

  // The observer is optional and is not awaited, so it cannot delay the handler, though an
  // exception from it would prevent the handler from running. The handler's result is dropped.
  const start = (observer: ((message: Message) => unknown) | undefined, handler: () => unknown) => () => {
    observer?.(message);
    handler();
  };
  // Pinning and unpinning share one function, as the handler itself picks the direction from the
  // message.
  const togglePin = start(observers.handlePinMessage, handlers.handleTogglePinMessage);

  // The three that return their handler's result hold the overlay's queue, which also logs their failures.
  return {
    async banUser() {
      // Without an author there is nobody to ban, and the observer is not told either.
      if (!user) return;
      observers.handleBan?.(message);
      await handlers.handleToggleBanUser();
    },
    blockUser() {
      // This observer receives the user instead of the message, and hears of the choice before the
      // question is answered.
      observers.handleBlockUser?.(user);
      const toggle = () => handlers.handleToggleBlockUser(user);
      // Unblocking runs at once and its promise is deliberately left alone; blocking waits for the
      // answer.
      if (isUserBlocked(client, user)) void toggle();
      else askToBlock(t, user, toggle);
    },
    copyMessage: start(observers.handleCopy, handlers.handleCopyMessage),
    deleteForMeMessage: start(observers.handleDeleteForMe, handlers.handleDeleteForMeMessage),
    deleteMessage: start(observers.handleDelete, handlers.handleDeleteMessage),
    editMessage: start(observers.handleEdit, handlers.handleEditMessage),
    flagMessage: start(observers.handleFlag, handlers.handleFlagMessage),
    markUnread: start(observers.handleMarkUnread, handlers.handleMarkUnreadMessage),
    async muteUser() {
      if (!user) return;
      observers.handleMute?.(message);
      await handlers.handleToggleMuteUser();
    },
    pinMessage: togglePin,
    quotedReply: start(observers.handleQuotedReply, handlers.handleQuotedReplyMessage),
    async retry() {
      // The observer gets the stripped copy, while the handler sends the message again from its
      // own scene.
      observers.handleRetry?.(removeReservedFields(message));
      await handlers.handleResendMessage();
    },
    threadReply: start(observers.handleThreadReply, onOpenThread),
    unpinMessage: togglePin,
  };
}
