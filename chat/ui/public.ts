export { Avatar, type AvatarProps } from './avatar/Avatar';
export {
  AvatarGroup,
  type AvatarGroupProps,
  type AvatarGroupSize,
  UserAvatarGroup,
  type UserAvatarGroupProps,
} from './avatar/AvatarGroup';
export {
  AvatarStack,
  type AvatarStackProps,
  UserAvatarStack,
  type UserAvatarStackProps,
} from './avatar/AvatarStack';
export { ChannelAvatar, type ChannelAvatarProps } from './avatar/ChannelAvatar';
export type { AvatarSize } from './avatar/sizes';
export { type AvatarUser, UserAvatar, type UserAvatarProps } from './avatar/UserAvatar';
export { BadgeCount, type BadgeCountProps } from './badges/BadgeCount';
export { BadgeNotification, type BadgeNotificationProps } from './badges/BadgeNotification';
export { ErrorBadge, type ErrorBadgeProps } from './badges/failureBadges';
export { OnlineIndicator, type OnlineIndicatorProps } from './badges/OnlineIndicator';
export { GiphyBadge, ImgurBadge } from './badges/sourceBadges';
export { VideoPlayIndicator } from './badges/VideoPlayIndicator';
export { BottomSheetModal, type BottomSheetModalProps } from './bottom-sheet/BottomSheetModal';
export { DravelBottomSheetModalFlatList } from './bottom-sheet/DravelBottomSheetModalFlatList';
export { Button, type ButtonProps } from './button/Button';
export { type ButtonSize, buttonPadding, buttonSizes } from './button/buttonSizes';
export { type ButtonStyles, useButtonStyles } from './button/useButtonStyles';
export {
  useChannelImage,
  useChannelMembersState,
  useChannelName,
  useDisplayedChannelMemberCount,
} from './channel-state/channelState';
export { useChannelPreviewDisplayPresence } from './channel-state/useChannelPreviewDisplayPresence';
export { toUnicodeScalarString } from './emoji/toUnicodeScalarString';
export * from './icons/public';
export { ImageBackground, type ImageBackgroundProps } from './image/ImageBackground';
export { SvgAwareImage } from './image/SvgAwareImage';
export { EmptyStateIndicator, type EmptyStateIndicatorProps } from './indicators/EmptyStateIndicator';
export { EmptyList, type EmptyListProps, EmptySearchResult } from './indicators/emptyLists';
export {
  LoadingDot,
  type LoadingDotProps,
  LoadingDots,
  type LoadingDotsProps,
} from './indicators/LoadingDots';
export { LoadingErrorIndicator, type LoadingErrorIndicatorProps } from './indicators/LoadingErrorIndicator';
export { LoadingIndicator, type LoadingIndicatorProps } from './indicators/LoadingIndicator';
export type { ListType } from './indicators/listType';
export { Spinner, type SpinnerProps } from './indicators/Spinner';
export { Input, type InputProps } from './inputs/Input';
export { SearchInput, type SearchInputProps } from './inputs/SearchInput';
export { SelectionCircle } from './inputs/SelectionCircle';
export { useRtlMirrorSwitchStyle } from './inputs/useRtlMirrorSwitchStyle';
export { Notification, type NotificationProps } from './notifications/Notification';
export {
  getNotificationVariant,
  NotificationIcon,
  type NotificationIconProps,
} from './notifications/NotificationIcon';
export { NotificationList, type NotificationListProps } from './notifications/NotificationList';
export {
  ProgressControl,
  type ProgressControlProps,
} from './playback/ProgressControl';
export {
  PlayPauseButton,
  type PlayPauseButtonProps,
  SpeedSettingsButton,
  type SpeedSettingsButtonProps,
} from './playback/playbackButtons';
export { WaveProgressBar, type WaveProgressBarProps } from './playback/WaveProgressBar';
export {
  getRightActionsLayout,
  RightActions,
  type RightActionsProps,
  type SwipeActionItem,
} from './swipe/RightActions';
export { type SwipableProps, SwipableWrapper, type SwipableWrapperProps } from './swipe/SwipableWrapper';
