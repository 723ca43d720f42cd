export * from './avatar/Avatar';
export * from './avatar/AvatarGroup';
export * from './avatar/AvatarStack';
export * from './avatar/ChannelAvatar';
export * from './avatar/getInitialsFromName';
export type { AvatarSize } from './avatar/sizes';
export * from './avatar/UserAvatar';
export { Button, type ButtonProps } from './Button/Button';
export { type ButtonSize, buttonPadding, buttonSizes } from './Button/buttonSizes';
export { type ButtonStyles, useButtonStyles } from './Button/useButtonStyles';
export * from './badges/BadgeCount';
export * from './badges/BadgeNotification';
export * from './badges/failureBadges';
export * from './badges/OnlineIndicator';
export { GiphyBadge, ImgurBadge } from './badges/sourceBadges';
export * from './badges/VideoPlayIndicator';
export * from './bottom-sheet/BottomSheetModal';
export * from './bottom-sheet/DravelBottomSheetModalFlatList';
export * from './ClippingFadeBottom';
export * from './channel-state/channelState';
export * from './channel-state/useChannelPreviewDisplayPresence';
export * from './channel-state/useSyncClientEvents';
export { toUnicodeScalarString } from './emoji/toUnicodeScalarString';
export * from './icons/public';
export { type GetResizedImageUrlParams, getResizedImageUrl } from './image/getResizedImageUrl';
export * from './image/ImageBackground';
export * from './image/SvgAwareImage';
export * from './indicators/EmptyStateIndicator';
export * from './indicators/emptyLists';
export * from './indicators/LoadingDots';
export * from './indicators/LoadingErrorIndicator';
export * from './indicators/LoadingIndicator';
export type { ListType } from './indicators/listType';
export * from './indicators/NativeShimmerView';
export * from './indicators/ShimmerView';
export * from './indicators/Spinner';
export * from './inputs/Input';
export * from './inputs/SearchInput';
export * from './inputs/SelectionCircle';
export * from './notifications/Notification';
export {
  getNotificationVariant,
  NotificationIcon,
  type NotificationIconProps,
} from './notifications/NotificationIcon';
export * from './notifications/NotificationList';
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
export * from './swipe/RightActions';
export * from './swipe/SwipableWrapper';
export * from './swipe/SwipeRegistryContext';
