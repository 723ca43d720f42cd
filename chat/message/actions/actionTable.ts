/*
 * Describes the message menu as data: each row says how an entry looks, when it is offered and
 * what it does. Offers depend on the situation, that is, on authorship, capabilities and the
 * message itself, while icons and titles may follow the author's state. Each run tells the app's
 * observer, if there is one, before the work begins. What a run returns matters as well: a promise
 * makes later choices wait, while the other runs start their work and return at once.
 */
import { type DravelChat, FileTypes, type Message } from '../../../clients/chat';
import type { MessageActionHandlers, MessageContextValue } from '../../root/contexts/MessageContext';
import type { MessageActionObservers } from '../../root/contexts/MessagesContext';
import type { MessageActionsSituation } from '../../root/contexts/messageActionTypes';
import type { Translator } from '../../root/i18n/translator';
import { isClipboardAvailable } from '../../root/native/NativeHandlers';
import { askToBlock } from '../../root/questions';
import type { Icons } from '../../ui/icons/defaultIcons';
import { isUserBlocked } from './handlers';
import { removeReservedFields } from './removeReservedFields';

export interface AuthorState {
  isBanned: boolean;
  isBlocked: boolean;
  isMuted: boolean;
}

/** All that an entry works with, as it is once the message is back in its place. */
export interface ActionScene extends Pick<MessageContextValue, 'message' | 'onOpenThread'> {
  client: DravelChat;
  handlers: MessageActionHandlers;
  /** The app's, to be told before the work begins. */
  observers: MessageActionObservers;
  t: Translator;
}

type Icon = Exclude<keyof Icons, 'Loading'>;

interface MessageAction {
  icon: Icon | ((author: AuthorState) => Icon);
  title: (t: Translator, author: AuthorState) => string;
  isDestructive?: true;
  /** Whether the menu has it, unless the app chooses for itself. */
  isOffered: (situation: MessageActionsSituation) => boolean;
  /** It is also of use for a message that is an error or could not be sent. */
  suitsFailed?: true;
  /** A promise holds up what was chosen after it, and its failure is logged. */
  run: (scene: ActionScene) => void | Promise<void>;
}

/**
 * Observers that the two helpers below can call with the message alone. Blocking passes a user and
 * retrying a message without its reserved fields, so those rows call theirs directly.
 */
type Observer = Exclude<keyof MessageActionObservers, 'handleBlockUser' | 'handleReaction' | 'handleRetry'>;
/**
 * Handlers that the helpers can call without arguments; the one for blocking needs the user.
 */
type Handler = Exclude<keyof MessageActionHandlers, 'handleToggleBlockUser' | 'handleToggleReaction'>;

/**
 * The handler's promise is dropped on purpose: nothing waits for it, and its failure does not
 * reach whoever called run.
 */
const tellAndStart =
  (observer: Observer, handler: Handler) =>
  ({ handlers, message, observers }: ActionScene) => {
    observers[observer]?.(message);
    void handlers[handler]();
  };

/**
 * Returns the promise, so a later choice waits until the author's state has changed. Without an
 * author it ends before the observer is told.
 */
const changeAuthor = (observer: Observer, handler: Handler) => async (scene: ActionScene) => {
  const { handlers, message, observers } = scene;
  if (!message.user) return;
  observers[observer]?.(message);
  await handlers[handler]();
};

/**
 * A poll cannot be edited, nor can a message with even one Giphy or Imgur attachment: a photo
 * alone passes, a photo next to a Giphy does not. No attachments at all passes.
 */
const isEditable = ({ attachments, poll_id }: Message) =>
  !poll_id && !attachments?.some(({ type }) => type === FileTypes.Giphy || type === FileTypes.Imgur);

/**
 * Returns the table unchanged. It is there for the types: each row is checked, while the keys stay
 * known by name.
 */
const defineActions = <Type extends string>(table: Record<Type, MessageAction>) => table;

/** All that can be done by a message's long press, in the menu's order. A new entry is a row here. */
export const ACTION_TABLE = defineActions({
  retry: {
    icon: 'Resend',
    title: (t) => t('message.resend.label', 'Resend'),
    isOffered: ({ error, isMyMessage }) => error && isMyMessage,
    suitsFailed: true,
    async run({ handlers, message, observers }) {
      observers.handleRetry?.(removeReservedFields(message));
      await handlers.handleResendMessage();
    },
  },
  threadReply: {
    icon: 'ThreadReply',
    title: (t) => t('message.threadReply.label', 'Thread Reply'),
    // Not offered inside a thread or on a reply, so threads do not nest.
    isOffered: ({ isThreadMessage, ownCapabilities }) => ownCapabilities.sendReply && !isThreadMessage,
    run({ message, observers, onOpenThread }) {
      observers.handleThreadReply?.(message);
      onOpenThread();
    },
  },
  quotedReply: {
    icon: 'CurveLineLeftUp',
    title: (t) => t('message.reply.label', 'Reply'),
    isOffered: ({ ownCapabilities }) => ownCapabilities.quoteMessage,
    run: tellAndStart('handleQuotedReply', 'handleQuotedReplyMessage'),
  },
  pinMessage: {
    icon: 'Pin',
    title: (t) => t('message.pinMessage.label', 'Pin to Conversation'),
    // The opposite of the condition for unpinning, so at most one of the two is offered. Both run
    // the same observer and the same toggle.
    isOffered: ({ message, ownCapabilities }) => ownCapabilities.pinMessage && !message.pinned,
    run: tellAndStart('handlePinMessage', 'handleTogglePinMessage'),
  },
  unpinMessage: {
    icon: 'Unpin',
    title: (t) => t('message.unpinMessage.label', 'Unpin from Conversation'),
    isOffered: ({ message, ownCapabilities }) => ownCapabilities.pinMessage && Boolean(message.pinned),
    run: tellAndStart('handlePinMessage', 'handleTogglePinMessage'),
  },
  editMessage: {
    icon: 'Edit',
    title: (t) => t('message.editMessage.label', 'Edit Message'),
    // Authorship picks which capability counts: an own message needs updateOwnMessage, and
    // updateAnyMessage does not make up for it. Deleting follows the same pattern.
    isOffered: ({ isMyMessage, message, ownCapabilities: { updateAnyMessage, updateOwnMessage } }) =>
      (isMyMessage ? updateOwnMessage : updateAnyMessage) && isEditable(message),
    suitsFailed: true,
    run: tellAndStart('handleEdit', 'handleEditMessage'),
  },
  copyMessage: {
    icon: 'Copy',
    title: (t) => t('message.copyMessage.label', 'Copy Message'),
    // An empty text counts as nothing to copy, so a message with only a picture lacks this entry.
    isOffered: ({ message }) => isClipboardAvailable() && Boolean(message.text),
    run: tellAndStart('handleCopy', 'handleCopyMessage'),
  },
  markUnread: {
    icon: 'UnreadIndicator',
    title: (t) => t('message.markUnread.label', 'Mark as Unread'),
    isOffered: ({ isMyMessage, isThreadMessage, ownCapabilities }) =>
      ownCapabilities.readEvents && !isThreadMessage && !isMyMessage,
    run: tellAndStart('handleMarkUnread', 'handleMarkUnreadMessage'),
  },
  banUser: {
    icon: 'UserDelete',
    title: (t, { isBanned }) =>
      isBanned ? t('message.unbanUser.label', 'Unban User') : t('message.banUser.label', 'Ban User'),
    isDestructive: true,
    isOffered: ({ isMyMessage, ownCapabilities }) => !isMyMessage && ownCapabilities.banChannelMembers,
    run: changeAuthor('handleBan', 'handleToggleBanUser'),
  },
  deleteMessage: {
    icon: 'Delete',
    title: (t) => t('message.deleteMessage.label', 'Delete Message'),
    isDestructive: true,
    isOffered: ({ isMyMessage, ownCapabilities: { deleteAnyMessage, deleteOwnMessage } }) =>
      isMyMessage ? deleteOwnMessage : deleteAnyMessage,
    suitsFailed: true,
    run: tellAndStart('handleDelete', 'handleDeleteMessage'),
  },
  deleteForMeMessage: {
    icon: 'Delete',
    title: (t) => t('message.deleteForMe.label', 'Delete for me'),
    isDestructive: true,
    // Left out of the default menu, but the row exists for an app that chooses its entries itself.
    isOffered: () => false,
    run: tellAndStart('handleDeleteForMe', 'handleDeleteForMeMessage'),
  },
  flagMessage: {
    icon: 'MessageFlag',
    title: (t) => t('message.flagMessage.label', 'Flag Message'),
    isOffered: ({ isMyMessage, ownCapabilities }) => !isMyMessage && ownCapabilities.flagMessage,
    run: tellAndStart('handleFlag', 'handleFlagMessage'),
  },
  muteUser: {
    // Icon and title name what the press will do, not the present state: a muted author gets
    // "Sound" and "Unmute User".
    icon: ({ isMuted }) => (isMuted ? 'Sound' : 'Mute'),
    title: (t, { isMuted }) =>
      isMuted ? t('message.unmuteUser.label', 'Unmute User') : t('message.muteUser.label', 'Mute User'),
    isOffered: ({ isMyMessage }) => !isMyMessage,
    run: changeAuthor('handleMute', 'handleToggleMuteUser'),
  },
  blockUser: {
    icon: 'BlockUser',
    title: (t, { isBlocked }) =>
      isBlocked ? t('message.unblockUser.label', 'Unblock User') : t('message.blockUser.label', 'Block User'),
    isDestructive: true,
    isOffered: ({ isMyMessage }) => !isMyMessage,
    run({ client, handlers, message: { user }, observers, t }) {
      observers.handleBlockUser?.(user);
      const toggle = () => handlers.handleToggleBlockUser(user);
      // Unblocking starts at once, while blocking asks first and passes the toggle on to the
      // question. The observer has been told before either.
      if (isUserBlocked(client, user)) void toggle();
      else askToBlock(t, user, toggle);
    },
  },
});
