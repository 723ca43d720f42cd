export { messageActions, useMessageActions } from './actions/messageActions';
export {
  useMessageActionHandlers,
  useWithPortalKeyboardSafety,
} from './actions/useCreateMessageActionHandlers';
export { MessageContent, type MessageContentProps } from './content/MessageContent';
export { MessageFooter, type MessageFooterProps } from './footer/MessageFooter';
export { MessageMark, type MessageMarkProps } from './footer/MessageMark';
export { MessageStatus, type MessageStatusProps } from './footer/MessageStatus';
export { MessageTimestamp, type MessageTimestampProps } from './footer/MessageTimestamp';
export {
  useIsMessageDeliveredToOthers,
  useIsMessageReadByOthers,
  useMessageDeliveredData,
  useMessageReadData,
} from './footer/receipts';
export { MessageHeader, type MessageHeaderProps } from './header/MessageHeader';
export { MessagePinnedHeader, type MessagePinnedHeaderProps } from './header/MessagePinnedHeader';
export { MessageReminderHeader, type MessageReminderHeaderProps } from './header/MessageReminderHeader';
export { MessageSavedForLaterHeader } from './header/MessageSavedForLaterHeader';
export { SentToChannelHeader, type SentToChannelHeaderProps } from './header/SentToChannelHeader';
export { getPlayableVideoUrl } from './helpers/getPlayableVideoUrl';
export { MessageAuthor, type MessageAuthorProps } from './item/MessageAuthor';
export { MessageItemView, type MessageItemViewProps } from './item/MessageItemView';
export { Message, type MessageProps } from './Message';
export { MessageBlocked, type MessageBlockedProps } from './MessageBlocked';
export {
  MessageBounce,
  type MessageBounceProps,
  MessageBounceWithContext,
  type MessageBounceWithContextProps,
} from './MessageBounce';
export { MessageOverlayWrapper, type MessageOverlayWrapperProps } from './MessageOverlayWrapper';
export { ListOutput } from './markdown/ListOutput';
export { MarkdownReactiveScrollView } from './markdown/MarkdownReactiveScrollView';
export type { MarkdownNode, MarkdownOutputProps, MarkdownRules } from './markdown/types';
export { ReactionListBottom } from './reactions/ReactionListBottom';
export {
  ReactionListClustered,
  type ReactionListClusteredProps,
  ReactionListClusteredWithContext,
} from './reactions/ReactionListClustered';
export {
  ReactionListCountItem,
  type ReactionListCountItemProps,
  ReactionListItem,
  type ReactionListItemProps,
} from './reactions/ReactionListItem';
export {
  ReactionListItemWrapper,
  type ReactionListItemWrapperProps,
} from './reactions/ReactionListItemWrapper';
export { ReactionListTop } from './reactions/ReactionListTop';
export type { ReactionListProps } from './reactions/reactionList';
export { MessageReplies, type MessageRepliesProps } from './replies/MessageReplies';
export {
  MessageRepliesAvatars,
  type MessageRepliesAvatarsProps,
  MessageRepliesAvatarsWithContext,
} from './replies/MessageRepliesAvatars';
export { MessageDeleted, type MessageDeletedProps } from './signs/MessageDeleted';
export { MessageError } from './signs/MessageError';
export {
  MessageTextContainer,
  type MessageTextContainerProps,
  type MessageTextProps,
} from './text/MessageTextContainer';
export type { MentionedEntity } from './text/mentions';
export { type RenderTextParams, renderText } from './text/renderText';
export { StreamingMessageView, type StreamingMessageViewProps } from './text/StreamingMessageView';
export { useStreamingMessage } from './text/useStreamingMessage';
export { useCreateMessageContext } from './useCreateMessageContext';
export { type MessageOperations, useMessageOperations } from './useMessageOperations';
