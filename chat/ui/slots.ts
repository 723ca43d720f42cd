import type { ComponentType } from 'react';
import type { ImageProps } from 'react-native';
import { ChannelAvatar, type ChannelAvatarProps } from './avatar/ChannelAvatar';
import { SvgAwareImage } from './image/SvgAwareImage';
import { EmptyStateIndicator, type EmptyStateIndicatorProps } from './indicators/EmptyStateIndicator';
import { LoadingErrorIndicator, type LoadingErrorIndicatorProps } from './indicators/LoadingErrorIndicator';
import { LoadingIndicator, type LoadingIndicatorProps } from './indicators/LoadingIndicator';
import { Notification, type NotificationProps } from './notifications/Notification';
import { NotificationIcon, type NotificationIconProps } from './notifications/NotificationIcon';
import { NotificationList, type NotificationListProps } from './notifications/NotificationList';

export interface UiSlots {
  ChannelPreviewAvatar: ComponentType<ChannelAvatarProps>;
  EmptyStateIndicator: ComponentType<EmptyStateIndicatorProps> | null;
  ImageComponent: ComponentType<ImageProps>;
  LoadingErrorIndicator: ComponentType<LoadingErrorIndicatorProps>;
  MessageListLoadingIndicator: ComponentType<LoadingIndicatorProps>;
  Notification: ComponentType<NotificationProps>;
  NotificationIcon: ComponentType<NotificationIconProps>;
  NotificationList: ComponentType<NotificationListProps>;
}

export const uiSlots: UiSlots = {
  ChannelPreviewAvatar: ChannelAvatar,
  EmptyStateIndicator,
  ImageComponent: SvgAwareImage,
  LoadingErrorIndicator,
  MessageListLoadingIndicator: LoadingIndicator,
  Notification,
  NotificationIcon,
  NotificationList,
};
