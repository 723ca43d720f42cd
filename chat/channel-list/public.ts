export { getNotificationErrorOptions } from '../root/notifications/getNotificationErrorOptions';
export { useChannelTypingUsers, useTypingUsers } from '../ui/channel-state/typingUsers';
export {
  buildDefaultChannelActionItems,
  type ChannelActionItemContext,
} from './actions/buildDefaultChannelActionItems';
export {
  getOtherUserInDirectChannel,
  useCanAddMembersToChannel,
  useCanEditChannel,
  useChannelMemberCount,
  useChannelMembershipState,
  useChannelMuteActive,
  useChannelOnlineMemberCount,
  useChannelOwnCapabilities,
  useIsChannelMember,
  useIsChannelMuted,
  useIsChannelPinned,
  useIsDirectChat,
} from './actions/channelFacts';
export type { ChannelActionItem } from './actions/items';
export type { ActionCallbacks } from './actions/operations';
export { useMutedChannels, useMutedUsers } from './actions/relations';
export {
  type ChannelActionItemsOptions,
  type GetChannelActionItems,
  getChannelActionItems,
  useChannelActionItems,
  useChannelActionItemsById,
} from './actions/useChannelActionItems';
export { type ChannelActions, useChannelActions } from './actions/useChannelActions';
export {
  buildDefaultChannelMemberActionItems,
  type ChannelMemberActionItemContext,
  type ChannelMemberActionItemsOptions,
  type GetChannelMemberActionItems,
  getChannelMemberActionItems,
  useChannelMemberActionItems,
} from './actions/useChannelMemberActionItems';
export { type UserActions, useUserActions } from './actions/useUserActions';
export { ChannelList, type ChannelListProps } from './list/ChannelList';
export { ChannelListView, type ChannelListViewProps } from './list/ChannelListView';
export {
  ChannelListFooterLoadingIndicator,
  ChannelListHeaderErrorIndicator,
  type ChannelListHeaderErrorIndicatorProps,
  ChannelListHeaderNetworkDownIndicator,
  ChannelListLoadingIndicator,
} from './list/indicators';
export { Skeleton } from './list/Skeleton';
export {
  ChannelLastMessagePreview,
  type ChannelLastMessagePreviewProps,
} from './row/ChannelLastMessagePreview';
export {
  ChannelMessagePreviewDeliveryStatus,
  type ChannelMessagePreviewDeliveryStatusProps,
} from './row/ChannelMessagePreviewDeliveryStatus';
export { ChannelPreview, type ChannelPreviewProps } from './row/ChannelPreview';
export { ChannelPreviewMessage, type ChannelPreviewMessageProps } from './row/ChannelPreviewMessage';
export { ChannelPreviewStatus, type ChannelPreviewStatusProps } from './row/ChannelPreviewStatus';
export { ChannelPreviewTitle, type ChannelPreviewTitleProps } from './row/ChannelPreviewTitle';
export {
  ChannelPreviewTypingIndicator,
  type ChannelPreviewTypingIndicatorProps,
  useChannelTypingState,
} from './row/ChannelPreviewTypingIndicator';
export { ChannelPreviewView, type ChannelPreviewViewProps } from './row/ChannelPreviewView';
export {
  ChannelPreviewMutedStatus,
  ChannelPreviewPinnedStatus,
  ChannelPreviewUnreadCount,
  type ChannelPreviewUnreadCountProps,
} from './row/marks';
export { type ChannelPreviewData, useChannelPreviewData } from './row/useChannelPreviewData';
export { useChannelPreviewDraftMessage } from './row/useChannelPreviewDraftMessage';
export { useChannelPreviewPollLabel } from './row/useChannelPreviewPollLabel';
export {
  ChannelActionItemView,
  ChannelDetailsBottomSheet,
  type ChannelDetailsBottomSheetProps,
} from './sheet/ChannelDetailsBottomSheet';
export { ChannelDetailsHeader, type ChannelDetailsHeaderProps } from './sheet/ChannelDetailsHeader';
export { type SheetRequest, useOpenChannelSheet } from './sheet/ChannelSheetProvider';
export { useChannelPreviewDisplayName } from './useChannelPreviewDisplayName';
