export { useJumpToLatestOnOpen } from './lifecycle/useJumpToLatestOnOpen';
export { type GroupStyleParams, getGroupStyle, type MessageGroupStyle } from './list/groupStyles';
export { MessageList } from './list/MessageList';
export type { MessageListItemWithNeighbours } from './list/rowRecords';
export { getDateSeparatorValue } from './list/separators';
export type { MessageListProps } from './list/types';
export { useMessageDateSeparator } from './list/useMessageDateSeparator';
export { useMessageGroupStyles } from './list/useMessageGroupStyles';
export { useMessageList } from './list/useMessageList';
export { NetworkDownIndicator } from './overlays/NetworkDownIndicator';
export {
  SCROLL_TO_BOTTOM_ACCESSIBILITY_LABEL_KEY,
  SCROLL_TO_BOTTOM_WITH_COUNT_ACCESSIBILITY_LABEL_KEY,
  ScrollToBottomButton,
  type ScrollToBottomButtonProps,
} from './overlays/ScrollToBottomButton';
export { StickyHeader, type StickyHeaderProps } from './overlays/StickyHeader';
export {
  UnreadMessagesNotification,
  type UnreadMessagesNotificationProps,
} from './overlays/UnreadMessagesNotification';
export { reactionData } from './reactionData';
export { MessageFlashList } from './recycling-list/MessageFlashList';
export type { MessageFlashListProps } from './recycling-list/types';
export { DateHeader, type DateHeaderProps } from './rows/DateHeader';
export { InlineDateSeparator, type InlineDateSeparatorProps } from './rows/InlineDateSeparator';
export { InlineUnreadIndicator, type InlineUnreadIndicatorProps } from './rows/InlineUnreadIndicator';
export {
  InlineLoadingMoreIndicator,
  type InlineLoadingMoreIndicatorProps,
  InlineLoadingMoreIndicatorWithContext,
  InlineLoadingMoreRecentIndicator,
  type InlineLoadingMoreRecentIndicatorProps,
  InlineLoadingMoreRecentIndicatorWithContext,
} from './rows/loadingIndicators';
export { MessageSystem, type MessageSystemProps } from './rows/MessageSystem';
export { Channel, type ChannelProps } from './screen/Channel';
export {
  useCreateChannelContext,
  useCreateInputMessageInputContext,
  useCreateThreadContext,
} from './screen/contextBuilders';
export { KeyboardCompatibleView, type KeyboardCompatibleViewProps } from './screen/KeyboardCompatibleView';
export { Thread, type ThreadProps } from './thread/Thread';
export {
  InlineLoadingMoreThreadIndicator,
  ThreadFooterComponent,
  type ThreadFooterComponentProps,
} from './thread/ThreadFooterComponent';
export {
  DefaultThreadListComponent,
  DefaultThreadListEmptyPlaceholder,
  DefaultThreadListLoadingIndicator,
  DefaultThreadListLoadingNextIndicator,
} from './thread-list/defaultPieces';
export {
  ThreadListItemMessagePreview,
  type ThreadListItemMessagePreviewProps,
  ThreadMessagePreviewDeliveryStatus,
  type ThreadMessagePreviewDeliveryStatusProps,
} from './thread-list/previewLine';
export { ThreadList, type ThreadListProps } from './thread-list/ThreadList';
export {
  attachmentTypeIconMap,
  ThreadListItem,
  type ThreadListItemProps,
} from './thread-list/ThreadListItem';
export { ThreadListItemComponent } from './thread-list/ThreadListItemComponent';
export { ThreadListUnreadBanner } from './thread-list/ThreadListUnreadBanner';
export { TypingIndicator } from './typing/TypingIndicator';
export {
  TypingIndicatorContainer,
  type TypingIndicatorContainerProps,
} from './typing/TypingIndicatorContainer';
export { useTypingString } from './typing/useTypingString';
export { type MarkRead, useMarkRead } from './useMarkRead';
export { DEFAULT_HIGHLIGHT_DURATION } from './useMessageListFocus';
export { useOwnUnreadCount } from './useOwnUnreadCount';
