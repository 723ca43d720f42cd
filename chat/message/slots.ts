import type { ComponentType } from 'react';
import type { Message as MessageRecord } from '../../clients/chat';
import type { Piece } from '../root/components/Piece';
import { MessageContent, type MessageContentProps } from './content/MessageContent';
import { MessageAuthor, type MessageAuthorProps } from './item/MessageAuthor';
import { MessageItemView, type MessageItemViewProps } from './item/MessageItemView';
import { Message, type MessageProps } from './Message';
import { MessageBlocked, type MessageBlockedProps } from './MessageBlocked';
import { MessageBounce, type MessageBounceProps } from './MessageBounce';
import { StreamingMessageView, type StreamingMessageViewProps } from './text/StreamingMessageView';

export interface MessageSlots {
  Message: Piece<
    MessageProps,
    | 'goToMessage'
    | 'groupStyles'
    | 'isTargetedMessage'
    | 'isVeryLastMessage'
    | 'message'
    | 'onThreadSelect'
    | 'preventPress'
    | 'showUnreadUnderlay'
    | 'style'
  >;
  MessageAuthor: Piece<MessageAuthorProps>;
  MessageBlocked: Piece<MessageBlockedProps, 'message'>;
  MessageBounce: Piece<MessageBounceProps, 'setIsBounceDialogOpen'>;
  MessageContent: Piece<
    Required<MessageContentProps>,
    'backgroundColor' | 'isVeryLastMessage' | 'message' | 'messageGroupedSingleOrBottom' | 'noBorder'
  >;
  /** Inside the bubble, under its blocks. */
  MessageContentBottomView?: ComponentType;
  /** Inside the bubble, beside its blocks on the message's own side. */
  MessageContentLeadingView?: ComponentType;
  /** Inside the bubble, above its blocks. */
  MessageContentTopView?: ComponentType;
  /** Inside the bubble, beside its blocks on the other side. */
  MessageContentTrailingView?: ComponentType;
  MessageItemView: Piece<MessageItemViewProps>;
  /** Draws a shared location; the kit brings no map. */
  MessageLocation?: ComponentType<{ message: MessageRecord }>;
  /** Stands in the free room beside a message. */
  MessageSpacer?: ComponentType;
  StreamingMessageView: Piece<StreamingMessageViewProps>;
}

export const messageSlots: MessageSlots = {
  Message,
  MessageAuthor,
  MessageBlocked,
  MessageBounce,
  MessageContent,
  MessageItemView,
  StreamingMessageView,
};
