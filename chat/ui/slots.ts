import type { ComponentType } from 'react';
import type { ImageProps } from 'react-native';
import { ChannelAvatar, type ChannelAvatarProps } from './avatar/ChannelAvatar';
import { SvgAwareImage } from './image/SvgAwareImage';
import { EmptyStateIndicator, type EmptyStateIndicatorProps } from './indicators/EmptyStateIndicator';
import { LoadingErrorIndicator, type LoadingErrorIndicatorProps } from './indicators/LoadingErrorIndicator';
import { LoadingIndicator, type LoadingIndicatorProps } from './indicators/LoadingIndicator';

export interface UiSlots {
  ChannelPreviewAvatar: ComponentType<ChannelAvatarProps>;
  EmptyStateIndicator: ComponentType<EmptyStateIndicatorProps>;
  ImageComponent: ComponentType<ImageProps>;
  LoadingErrorIndicator: ComponentType<LoadingErrorIndicatorProps>;
  MessageListLoadingIndicator: ComponentType<LoadingIndicatorProps>;
}

export const uiSlots: UiSlots = {
  ChannelPreviewAvatar: ChannelAvatar,
  EmptyStateIndicator,
  ImageComponent: SvgAwareImage,
  LoadingErrorIndicator,
  MessageListLoadingIndicator: LoadingIndicator,
};
