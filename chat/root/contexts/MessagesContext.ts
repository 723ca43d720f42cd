import type { ComponentType } from 'react';
import type { Insets, PressableProps } from 'react-native';
import type { ChatChannel, ChatThread, ChatUser, Message, MessageAttachment } from '../../../clients/chat';
import type { GroupStyleParams, MessageGroupStyle } from '../../channel/list/groupStyles';
import type { MarkdownRules } from '../../message/markdown/types';
import type { ThemeStyle } from '../../theme/defaultTheme';
import type { IconProps } from '../../ui/icons/IconProps';
import type { ConversationList } from '../native/types';
import type { MessageActionItem, MessageActionsChooser } from './messageActionTypes';
import type { MessagePressPayload } from './messagePress';
import { createScopedContext, useRequiredContext, withDocumentation } from './scopedContext';

export interface SupportedReaction {
  Icon: ComponentType<Pick<IconProps, 'size' | 'style' | 'testID'>>;
  /** It stands in the reaction picker's quick row. */
  isMain?: boolean;
  type: string;
}

/** The blocks of a bubble in their usual order. */
export const CONTENT_ORDER = [
  'quoted_reply',
  'gallery',
  'files',
  'poll',
  'ai_text',
  'attachments',
  'location',
  'text',
] as const;

export type MessageContentType = (typeof CONTENT_ORDER)[number];

type MessageObserver = (message: Message) => unknown;

/** Each is told of an action before the kit carries it out. */
export interface MessageActionObservers {
  handleBan?: MessageObserver;
  handleBlockUser?: (user?: ChatUser) => unknown;
  handleCopy?: MessageObserver;
  handleDelete?: MessageObserver;
  handleDeleteForMe?: MessageObserver;
  handleEdit?: MessageObserver;
  handleFlag?: MessageObserver;
  handleMarkUnread?: MessageObserver;
  handleMute?: MessageObserver;
  handlePinMessage?: MessageObserver;
  handleQuotedReply?: MessageObserver;
  handleReaction?: (message: Message, reactionType: string) => unknown;
  handleRetry?: (message: Partial<Message>) => unknown;
  handleThreadReply?: MessageObserver;
}

/** The settings and handlers that hold for every message of a channel screen. */
export interface MessagesContextValue extends MessageActionObservers {
  /** Given to the pressable area of each part of a message. */
  additionalPressableProps?: Omit<PressableProps, 'children' | 'style'>;
  channelId: string;
  /** Runs on a swipe, in place of quoting the message. */
  customMessageSwipeAction?: (swiped: { channel: ChatChannel; message: Message }) => void;
  disableTypingIndicator?: boolean;
  dismissKeyboardOnMessageTouch: boolean;
  enableMessageGroupingByUser: boolean;
  enableSwipeToReply: boolean;
  FlatList: ConversationList;
  /** Puts every message on one side. */
  forceAlignMessages?: 'left' | 'right';
  getMessageGroupStyle?: (params: GroupStyleParams) => MessageGroupStyle[];
  /** The rendition of an animated picture that is drawn. */
  giphyVersion: string;
  hasCreatePoll: boolean;
  /** A further test for attachments that the kit finds equal; false draws the message again. */
  isAttachmentEqual?: (previous: MessageAttachment, next: MessageAttachment) => boolean;
  /** Replaces markdown rules by name. */
  markdownRules?: MarkdownRules;
  /** The long-press menu, or the function that builds it. */
  messageActions?: MessageActionItem[] | MessageActionsChooser;
  /** The order of the blocks in a bubble. */
  messageContentOrder: readonly MessageContentType[];
  /** The registered view of a message that a long press lifts. */
  messageOverlayTargetId?: string;
  messageSwipeToReplyHitSlop?: Insets;
  messageTextNumberOfLines?: number;
  /** Laid over the theme for the user's own messages. */
  myMessageTheme?: ThemeStyle;
  /** Shows a message in its thread or, without one, in the channel. */
  onAlsoSentToChannelHeaderPress?: (target: { targetedMessageId: string; thread?: ChatThread }) => void;
  onLongPressMessage?: (payload: MessagePressPayload) => void;
  onPressInMessage?: (payload: MessagePressPayload) => void;
  onPressMessage?: (payload: MessagePressPayload) => void;
  reactionListPosition: 'bottom' | 'top';
  reactionListType: 'clustered' | 'segmented';
  /** Gives the handler of a chosen reaction, in place of the kit's toggle. */
  selectReaction?: (message: Message) => (reactionType: string) => unknown;
  /** Whether a separator stands above the first unread message. */
  shouldShowUnreadUnderlay: boolean;
  supportedReactions: SupportedReaction[];
  urlPreviewType: 'compact' | 'full';
}

const MISSING = withDocumentation(
  'The useMessagesContext hook was called outside of the MessagesContext provider. Make sure you have configured Channel component correctly',
);

export const MessagesContext = createScopedContext<MessagesContextValue>('MessagesContext');
export const MessagesProvider = MessagesContext.Provider;
export const useMessagesContext = () => useRequiredContext(MessagesContext, MISSING);
