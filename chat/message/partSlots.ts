/*
 * Lists the replaceable parts of a message and gives the kit's own component for each. The
 * interface fixes which props a replacement can expect, and `messagePartSlots` holds the defaults
 * under the same names. A new slot that is not optional has to be added to both, or the type check
 * fails.
 */
import type { ComponentType } from 'react';
import type { Piece } from '../root/components/Piece';
import { MessageFooter, type MessageFooterProps } from './footer/MessageFooter';
import { MessageMark, type MessageMarkProps } from './footer/MessageMark';
import { MessageStatus, type MessageStatusProps } from './footer/MessageStatus';
import { MessageTimestamp, type MessageTimestampProps } from './footer/MessageTimestamp';
import { MessageHeader, type MessageHeaderProps } from './header/MessageHeader';
import { MessagePinnedHeader, type MessagePinnedHeaderProps } from './header/MessagePinnedHeader';
import { MessageReminderHeader, type MessageReminderHeaderProps } from './header/MessageReminderHeader';
import { MessageSavedForLaterHeader } from './header/MessageSavedForLaterHeader';
import { SentToChannelHeader, type SentToChannelHeaderProps } from './header/SentToChannelHeader';
import { ReactionListBottom } from './reactions/ReactionListBottom';
import { ReactionListClustered, type ReactionListClusteredProps } from './reactions/ReactionListClustered';
import {
  ReactionListCountItem,
  type ReactionListCountItemProps,
  ReactionListItem,
  type ReactionListItemProps,
} from './reactions/ReactionListItem';
import {
  ReactionListItemWrapper,
  type ReactionListItemWrapperProps,
} from './reactions/ReactionListItemWrapper';
import { ReactionListTop } from './reactions/ReactionListTop';
import type { ReactionListProps } from './reactions/reactionList';
import { MessageReplies, type MessageRepliesProps } from './replies/MessageReplies';
import { MessageRepliesAvatars, type MessageRepliesAvatarsProps } from './replies/MessageRepliesAvatars';
import { MessageDeleted, type MessageDeletedProps } from './signs/MessageDeleted';
import { MessageError } from './signs/MessageError';
import { MessageSwipeContent } from './signs/MessageSwipeContent';
import type { MessageTextProps } from './text/MessageTextContainer';

/** The small pieces in and around a bubble. */
export interface MessagePartSlots {
  MessageDeleted: Piece<MessageDeletedProps, 'date' | 'groupStyle'>;
  /**
   * Takes no props, so a replacement has to find out about its message in some other way, such as
   * a context.
   */
  MessageError: ComponentType;
  MessageFooter: Piece<MessageFooterProps, 'alignment' | 'date' | 'message'>;
  MessageHeader: Piece<MessageHeaderProps>;
  MessageMark: ComponentType<MessageMarkProps>;
  MessagePinnedHeader: ComponentType<MessagePinnedHeaderProps>;
  MessageReminderHeader: Piece<MessageReminderHeaderProps>;
  MessageReplies: Piece<MessageRepliesProps>;
  MessageRepliesAvatars: ComponentType<MessageRepliesAvatarsProps>;
  MessageSavedForLaterHeader: ComponentType;
  /**
   * `Required` makes props that are optional on the component itself certain to be present for a
   * replacement.
   */
  MessageStatus: Piece<Required<MessageStatusProps>, 'message'>;
  /**
   * May be null, as may `ReactionListBottom` and `ReactionListTop`, so code that draws one of
   * these three has to check for null first.
   */
  MessageSwipeContent: ComponentType | null;
  /** Draws a message's text in place of the kit. */
  MessageText?: ComponentType<MessageTextProps>;
  MessageTimestamp: Piece<MessageTimestampProps, 'formattedDate' | 'timestamp'>;
  /**
   * Has the same type as `ReactionListTop`, so one component can fill both slots and tell them
   * apart only by what it is given.
   */
  ReactionListBottom: Piece<ReactionListProps, 'type'> | null;
  ReactionListClustered: Piece<ReactionListClusteredProps, 'accessibilityLabel' | 'type'>;
  ReactionListCountItem: Piece<
    ReactionListCountItemProps,
    'count' | 'onLongPress' | 'onPress' | 'onPressIn' | 'preventPress' | 'showReactionsOverlay'
  >;
  ReactionListItem: ComponentType<ReactionListItemProps>;
  /** Read by an app's own views alone: the kit's reactions always stand in the kit's own pill. */
  ReactionListItemWrapper: ComponentType<ReactionListItemWrapperProps>;
  ReactionListTop: Piece<ReactionListProps, 'type'> | null;
  SentToChannelHeader: Piece<SentToChannelHeaderProps>;
}

/**
 * The declared type matters: inferred from the values, the three slots that may be null would lose
 * that option. `MessageText` is optional and has no entry here, so reading it gives undefined
 * until an app supplies one, and that is the sign to draw the text the kit's way. The shorthand
 * ties each slot to the import of the same name, so renaming a component means writing its slot
 * name out in full.
 */
export const messagePartSlots: MessagePartSlots = {
  MessageDeleted,
  MessageError,
  MessageFooter,
  MessageHeader,
  MessageMark,
  MessagePinnedHeader,
  MessageReminderHeader,
  MessageReplies,
  MessageRepliesAvatars,
  MessageSavedForLaterHeader,
  MessageStatus,
  MessageSwipeContent,
  MessageTimestamp,
  ReactionListBottom,
  ReactionListClustered,
  ReactionListCountItem,
  ReactionListItem,
  ReactionListItemWrapper,
  ReactionListTop,
  SentToChannelHeader,
};
