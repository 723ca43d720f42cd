/*
 * Lists the parts of the channel and thread list screens that are looked up by name, together with
 * the component that fills each name by default. The interface fixes which props a part receives,
 * and the record below it supplies one entry for each name. A new part needs a line in both.
 */
import type { ComponentType } from 'react';
import type { Piece } from '../root/components/Piece';
import { NetworkDownIndicator } from './overlays/NetworkDownIndicator';
import { ScrollToBottomButton, type ScrollToBottomButtonProps } from './overlays/ScrollToBottomButton';
import { StickyHeader, type StickyHeaderProps } from './overlays/StickyHeader';
import {
  UnreadMessagesNotification,
  type UnreadMessagesNotificationProps,
} from './overlays/UnreadMessagesNotification';
import { DateHeader, type DateHeaderProps } from './rows/DateHeader';
import { InlineDateSeparator, type InlineDateSeparatorProps } from './rows/InlineDateSeparator';
import { InlineUnreadIndicator, type InlineUnreadIndicatorProps } from './rows/InlineUnreadIndicator';
import { MessageSystem, type MessageSystemProps } from './rows/MessageSystem';
import { KeyboardCompatibleView, type KeyboardCompatibleViewProps } from './screen/KeyboardCompatibleView';
import {
  DefaultThreadListComponent,
  DefaultThreadListEmptyPlaceholder,
  DefaultThreadListLoadingIndicator,
  DefaultThreadListLoadingNextIndicator,
} from './thread-list/defaultPieces';
import {
  ThreadListItemMessagePreview,
  type ThreadListItemMessagePreviewProps,
  ThreadMessagePreviewDeliveryStatus,
  type ThreadMessagePreviewDeliveryStatusProps,
} from './thread-list/previewLine';
import { ThreadListItemComponent } from './thread-list/ThreadListItemComponent';
import { ThreadListUnreadBanner } from './thread-list/ThreadListUnreadBanner';
import { TypingIndicator } from './typing/TypingIndicator';
import {
  TypingIndicatorContainer,
  type TypingIndicatorContainerProps,
} from './typing/TypingIndicatorContainer';

/**
 * The contract for whatever fills a slot. A slot typed as a bare ComponentType promises no props,
 * so a component put there has to get its data in another way, for instance from a context.
 */
export interface ChannelSlots {
  DateHeader: ComponentType<DateHeaderProps>;
  InlineDateSeparator: ComponentType<InlineDateSeparatorProps>;
  InlineUnreadIndicator: ComponentType<InlineUnreadIndicatorProps>;
  /**
   * ChannelShell takes a component of this name from the components context and passes it
   * behavior, enabled, keyboardVerticalOffset and the whole provider tree as children, so a
   * component used there has to render its children.
   */
  KeyboardCompatibleView: ComponentType<KeyboardCompatibleViewProps>;
  MessageSystem: ComponentType<MessageSystemProps>;
  NetworkDownIndicator: ComponentType;
  ScrollToBottomButton: ComponentType<ScrollToBottomButtonProps>;
  /**
   * Null is a legal value here and for TypingIndicator, and for no other slot. Code that draws one
   * of these two has to check first, because React throws on null as an element type.
   */
  StickyHeader: Piece<StickyHeaderProps, 'date'> | null;
  ThreadListComponent: ComponentType;
  ThreadListEmptyPlaceholder: ComponentType;
  ThreadListItem: ComponentType;
  ThreadListItemMessagePreview: ComponentType<ThreadListItemMessagePreviewProps>;
  ThreadListLoadingIndicator: ComponentType;
  ThreadListLoadingMoreIndicator: ComponentType;
  ThreadListUnreadBanner: ComponentType;
  ThreadMessagePreviewDeliveryStatus: ComponentType<ThreadMessagePreviewDeliveryStatusProps>;
  TypingIndicator: ComponentType | null;
  TypingIndicatorContainer: Piece<TypingIndicatorContainerProps, 'children'>;
  UnreadMessagesNotification: Piece<UnreadMessagesNotificationProps, 'markRead' | 'onCloseHandler'>;
}

/**
 * The annotation makes the compiler reject a missing slot or one whose props do not fit. It also
 * gives readers the wider interface type, so StickyHeader counts as possibly null although a
 * component stands here. Where slot and component differ in name the entry is written out:
 * ThreadListLoadingMoreIndicator, for example, is filled by DefaultThreadListLoadingNextIndicator.
 */
export const channelSlots: ChannelSlots = {
  DateHeader,
  InlineDateSeparator,
  InlineUnreadIndicator,
  KeyboardCompatibleView,
  MessageSystem,
  NetworkDownIndicator,
  ScrollToBottomButton,
  StickyHeader,
  ThreadListComponent: DefaultThreadListComponent,
  ThreadListEmptyPlaceholder: DefaultThreadListEmptyPlaceholder,
  ThreadListItem: ThreadListItemComponent,
  ThreadListItemMessagePreview,
  ThreadListLoadingIndicator: DefaultThreadListLoadingIndicator,
  ThreadListLoadingMoreIndicator: DefaultThreadListLoadingNextIndicator,
  ThreadListUnreadBanner,
  ThreadMessagePreviewDeliveryStatus,
  TypingIndicator,
  TypingIndicatorContainer,
  UnreadMessagesNotification,
};
