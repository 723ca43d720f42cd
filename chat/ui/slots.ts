import type { ComponentType } from 'react';
import type { ImageProps } from 'react-native';
import type { Piece } from '../root/components/Piece';
import { ChannelAvatar, type ChannelAvatarProps } from './avatar/ChannelAvatar';
import { SvgAwareImage } from './image/SvgAwareImage';
import { EmptyStateIndicator, type EmptyStateIndicatorProps } from './indicators/EmptyStateIndicator';
import { LoadingErrorIndicator, type LoadingErrorIndicatorProps } from './indicators/LoadingErrorIndicator';
import { LoadingIndicator, type LoadingIndicatorProps } from './indicators/LoadingIndicator';
import { Notification, type NotificationProps } from './notifications/Notification';
import { NotificationIcon, type NotificationIconProps } from './notifications/NotificationIcon';
import { NotificationList, type NotificationListProps } from './notifications/NotificationList';

export interface UiSlots {
  ChannelPreviewAvatar: Piece<ChannelAvatarProps, 'channel' | 'size'>;
  EmptyStateIndicator: ComponentType<EmptyStateIndicatorProps> | null;
  ImageComponent: ComponentType<ImageProps>;
  LoadingErrorIndicator: ComponentType<LoadingErrorIndicatorProps>;
  MessageListLoadingIndicator: Piece<LoadingIndicatorProps, 'listType'>;
  Notification: Piece<NotificationProps, 'entryDirection' | 'notification' | 'onDismiss' | 'showClose'>;
  NotificationIcon: ComponentType<NotificationIconProps>;
  NotificationList: Piece<NotificationListProps, 'bottomOffset' | 'filter'>;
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
