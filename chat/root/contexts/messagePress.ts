import type { GestureResponderEvent } from 'react-native';
import type { Message } from '../../../clients/chat';
import type { MessageActionHandlers } from './MessageContext';

/** What a part of a message tells its controller about a press. */
export interface MessagePressEvent {
  /** The part's detail, such as the `url` of a link. */
  additionalInfo?: Record<string, unknown>;
  /** What the part does unless the app handles the press. */
  defaultHandler?: () => void;
  /** Names the part: "messageContent", "textLink", "gallery" and so on. */
  emitter?: string;
  event?: GestureResponderEvent;
}

type Handlers = MessageActionHandlers;

/** What the app's press handlers receive. */
export interface MessagePressPayload extends MessagePressEvent {
  actionHandlers: {
    copyMessage: Handlers['handleCopyMessage'];
    deleteForMeMessage: Handlers['handleDeleteForMeMessage'];
    deleteMessage: Handlers['handleDeleteMessage'];
    editMessage: Handlers['handleEditMessage'];
    flagMessage: Handlers['handleFlagMessage'];
    markUnread: Handlers['handleMarkUnreadMessage'];
    pinMessage: Handlers['handleTogglePinMessage'];
    quotedReply: Handlers['handleQuotedReplyMessage'];
    resendMessage: Handlers['handleResendMessage'];
    threadReply?: (message: Message) => void;
    toggleBanUser: Handlers['handleToggleBanUser'];
    toggleMuteUser: Handlers['handleToggleMuteUser'];
    toggleReaction: Handlers['handleToggleReaction'];
    unpinMessage: Handlers['handleTogglePinMessage'];
  };
  emitter: string;
  message: Message;
}
