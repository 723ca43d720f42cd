import { type ComponentType, type RefObject, useContext } from 'react';
import type { View } from 'react-native';
import type { ChatChannel, ChatThread, ChatUser, Message, MessageAttachment } from '../../../clients/chat';
import type { MessageGroupStyle } from '../../channel/list/groupStyles';
import type { ThemeStyle } from '../../theme/defaultTheme';
import type { IconProps } from '../../ui/icons/IconProps';
import type { MessageContentType } from './MessagesContext';
import type { MessagePressEvent } from './messagePress';
import { createScopedContext } from './scopedContext';

export type Alignment = 'left' | 'right';

/** One reaction type of a message. */
export interface ReactionSummary {
  count: number;
  firstReactionAt: Date | null;
  Icon: ComponentType<IconProps>;
  lastReactionAt: Date | null;
  latestReactedUserNames: string[];
  /** The user is among those who reacted so. */
  own: boolean;
  type: string;
  /** How many reacted beyond `latestReactedUserNames`. */
  unlistedReactedUserCount: number;
}

/** What can be done with one message. Each keeps its identity and acts on the message as it is at the call. */
export interface MessageActionHandlers {
  handleCopyMessage: () => void;
  handleDeleteForMeMessage: () => Promise<void>;
  handleDeleteMessage: () => void;
  handleEditMessage: () => void;
  handleFlagMessage: () => void;
  handleMarkUnreadMessage: () => Promise<void>;
  handleQuotedReplyMessage: () => void;
  handleResendMessage: () => Promise<void>;
  handleToggleBanUser: () => Promise<void>;
  handleToggleBlockUser: (user?: ChatUser) => Promise<void>;
  handleToggleMuteUser: () => Promise<void>;
  handleTogglePinMessage: () => Promise<void>;
  handleToggleReaction: (reactionType: string) => Promise<void>;
}

/** What the message controller hands to every part of one message. Its functions keep their identity. */
export interface MessageContextValue {
  /** A regular message that the service has. */
  actionsEnabled: boolean;
  alignment: Alignment;
  channel: ChatChannel;
  /** The bubble, with which the overlay lines up its reaction picker and action list. */
  contextMenuAnchorRef: RefObject<View | null>;
  dismissOverlay: () => void;
  /** Files, sound and link cards. */
  files: MessageAttachment[];
  goToMessage?: (messageId: string, message?: Message) => void;
  groupStyles: MessageGroupStyle[];
  /** Sends the choice made on an attachment's buttons. */
  handleAction: (name: string, value: string) => Promise<void>;
  hasAttachmentActions: boolean;
  /** Absent for a message in error. */
  handleReaction?: (reactionType: string) => unknown;
  /** The built-in toggle, without the app's handlers. */
  handleToggleReaction: (reactionType: string) => Promise<void>;
  messageActionHandlers: MessageActionHandlers;
  /** A screen reader must reach the parts of the bubble one by one. */
  hasInteractiveAccessibilityContent: boolean;
  hasReactions: boolean;
  /** No text, no quote and exactly one attachment. */
  messageHasOnlySingleAttachment: boolean;
  images: MessageAttachment[];
  isMyMessage: boolean;
  /** The newest row of the list. */
  isVeryLastMessage: boolean;
  /** The last message of a run by one sender. */
  lastGroupMessage: boolean;
  /** While the message is lifted, the record as it was when the overlay opened. */
  message: Message;
  messageOverlayId: string;
  /** The blocks that this message has, in drawing order. */
  messageContentOrder: MessageContentType[];
  myMessageTheme?: ThemeStyle;
  onLongPress: (press?: MessagePressEvent) => void;
  onlyEmojis: boolean;
  onOpenThread: () => void;
  onPress: (press: MessagePressEvent) => void;
  /** Null unless the app listens for the start of a press. */
  onPressIn: ((press: MessagePressEvent) => void) | null;
  onThreadSelect?: (thread: ChatThread) => void;
  otherAttachments: MessageAttachment[];
  /** Always true while the message is lifted. */
  preventPress?: boolean;
  registerMessageOverlayTarget: (target: { id: string; view: View | null }) => void;
  unregisterMessageOverlayTarget: (id: string) => void;
  reactions: ReactionSummary[];
  setQuotedMessage: (message: Message) => void;
  /** Overrides the rule that only the last message of a run shows its author's picture. */
  showAvatar?: boolean;
  showMessageOverlay: () => Promise<void>;
  /** Opens the sheet of who reacted, on one type or on all. */
  showReactionsOverlay: (reactionType?: string) => void;
  showMessageStatus: boolean;
  /** Copies whose `image_url` is the address to play. */
  videos: MessageAttachment[];
}

export const MessageContext = createScopedContext<MessageContextValue>('MessageContext');
export const MessageProvider = MessageContext.Provider;

/** Never fails: outside a message every field is absent, which a view that may stand there has to allow for. */
export const useMessageContext = () => useContext(MessageContext);
