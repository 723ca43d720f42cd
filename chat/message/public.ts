export { messageActions } from './actions/messageActions';
export {
  useMessageActionHandlers,
  useWithPortalKeyboardSafety,
} from './actions/useCreateMessageActionHandlers';
export { useMessageActions } from './actions/useMessageActions';
export { MessageFooter, type MessageFooterProps } from './footer/MessageFooter';
export { MessageMark, type MessageMarkProps } from './footer/MessageMark';
export { MessageStatus, type MessageStatusProps } from './footer/MessageStatus';
export { MessageTimestamp, type MessageTimestampProps } from './footer/MessageTimestamp';
export * from './footer/receipts';
export { MessageHeader, type MessageHeaderProps } from './header/MessageHeader';
export { MessagePinnedHeader, type MessagePinnedHeaderProps } from './header/MessagePinnedHeader';
export { MessageReminderHeader } from './header/MessageReminderHeader';
export { MessageSavedForLaterHeader } from './header/MessageSavedForLaterHeader';
export { SentToChannelHeader } from './header/SentToChannelHeader';
export { getPlayableVideoUrl } from './helpers/getPlayableVideoUrl';
export { MessageAuthor, type MessageAuthorProps } from './MessageAuthor';
export { MessageBlocked, type MessageBlockedProps } from './MessageBlocked';
export { ListOutput } from './markdown/ListOutput';
export { MarkdownReactiveScrollView } from './markdown/MarkdownReactiveScrollView';
export type { MarkdownNode, MarkdownOutputProps, MarkdownRules } from './markdown/types';
export { ReactionListBottom } from './reactions/ReactionListBottom';
export * from './reactions/ReactionListClustered';
export * from './reactions/ReactionListItem';
export * from './reactions/ReactionListItemWrapper';
export { ReactionListTop } from './reactions/ReactionListTop';
export type { ReactionListProps } from './reactions/reactionList';
export { MessageReplies, type MessageRepliesProps } from './replies/MessageReplies';
export * from './replies/MessageRepliesAvatars';
export { MessageDeleted, type MessageDeletedProps } from './signs/MessageDeleted';
export { MessageError } from './signs/MessageError';
export * from './text/MessageTextContainer';
export type { MentionedEntity } from './text/mentions';
export { type RenderTextParams, renderText } from './text/renderText';
export { type MessageOperations, useMessageOperations } from './useMessageOperations';
