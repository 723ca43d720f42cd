/*
 * Declares which components of the chat list can be replaced, with the props of each, and gives
 * the built-in component for every required one. The type and the object go together: a required
 * slot without a default does not compile. Some slots have another name than the component that
 * fills them, so look up the key here and not the import.
 */
import type { ComponentType } from 'react';
import type { Piece } from '../root/components/Piece';
import {
  ChannelListFooterLoadingIndicator,
  ChannelListHeaderErrorIndicator,
  type ChannelListHeaderErrorIndicatorProps,
  ChannelListHeaderNetworkDownIndicator,
  ChannelListLoadingIndicator,
} from './list/indicators';
import { Skeleton } from './list/Skeleton';
import {
  ChannelLastMessagePreview,
  type ChannelLastMessagePreviewProps,
} from './row/ChannelLastMessagePreview';
import {
  ChannelMessagePreviewDeliveryStatus,
  type ChannelMessagePreviewDeliveryStatusProps,
} from './row/ChannelMessagePreviewDeliveryStatus';
import { ChannelPreviewMessage, type ChannelPreviewMessageProps } from './row/ChannelPreviewMessage';
import { ChannelPreviewStatus, type ChannelPreviewStatusProps } from './row/ChannelPreviewStatus';
import { ChannelPreviewTitle, type ChannelPreviewTitleProps } from './row/ChannelPreviewTitle';
import {
  ChannelPreviewTypingIndicator,
  type ChannelPreviewTypingIndicatorProps,
} from './row/ChannelPreviewTypingIndicator';
import { ChannelPreviewView, type ChannelPreviewViewProps } from './row/ChannelPreviewView';
import {
  ChannelPreviewMutedStatus,
  ChannelPreviewPinnedStatus,
  ChannelPreviewUnreadCount,
  type ChannelPreviewUnreadCountProps,
} from './row/marks';
import {
  ChannelDetailsBottomSheet,
  type ChannelDetailsBottomSheetProps,
} from './sheet/ChannelDetailsBottomSheet';
import { ChannelDetailsHeader, type ChannelDetailsHeaderProps } from './sheet/ChannelDetailsHeader';

export interface ChannelListSlots {
  /**
   * The named props are the two that `ChannelSheet` passes. `additionalFlatListProps` is not among
   * them.
   */
  ChannelDetailsBottomSheet: Piece<ChannelDetailsBottomSheetProps, 'channel' | 'items'>;
  /**
   * Rendered by the built-in `ChannelDetailsBottomSheet`, so a replacement of that one has to draw
   * a header itself.
   */
  ChannelDetailsHeader: ComponentType<ChannelDetailsHeaderProps>;
  ChannelListFooterLoadingIndicator: ComponentType;
  ChannelListHeaderErrorIndicator: ComponentType<ChannelListHeaderErrorIndicatorProps>;
  ChannelListHeaderNetworkDownIndicator: ComponentType;
  ChannelListLoadingIndicator: ComponentType;
  /**
   * Filled by `ChannelPreviewView`. Of its props, the ones named here are listed by hand, so a
   * prop added to the view does not join them by itself.
   */
  ChannelPreview: Piece<
    ChannelPreviewViewProps,
    | 'channel'
    | 'lastMessage'
    | 'maxUnreadCount'
    | 'muted'
    | 'mutedStatusPosition'
    | 'onSelect'
    | 'pinned'
    | 'pinnedStatusPosition'
    | 'unread'
  >;
  /**
   * Filled by `ChannelLastMessagePreview`, with the words of the name in another order.
   */
  ChannelPreviewLastMessage: ComponentType<ChannelLastMessagePreviewProps>;
  ChannelPreviewMessage: ComponentType<ChannelPreviewMessageProps>;
  /**
   * Filled by `ChannelMessagePreviewDeliveryStatus`, again under another name.
   */
  ChannelPreviewMessageDeliveryStatus: ComponentType<ChannelMessagePreviewDeliveryStatusProps>;
  ChannelPreviewMutedStatus: ComponentType;
  ChannelPreviewPinnedStatus: ComponentType;
  ChannelPreviewStatus: ComponentType<ChannelPreviewStatusProps>;
  /**
   * `ChannelDetailsHeader` imports the built-in title directly, so what stands in this slot does
   * not reach the sheet's header.
   */
  ChannelPreviewTitle: ComponentType<ChannelPreviewTitleProps>;
  ChannelPreviewTypingIndicator: ComponentType<ChannelPreviewTypingIndicatorProps>;
  ChannelPreviewUnreadCount: ComponentType<ChannelPreviewUnreadCountProps>;
  /** Above the first row. The kit has none of its own. */
  ListHeaderComponent?: ComponentType;
  Skeleton: ComponentType;
}

/**
 * `ListHeaderComponent` is absent because it is optional, so code that reads it must allow for
 * undefined.
 */
export const channelListSlots: ChannelListSlots = {
  ChannelDetailsBottomSheet,
  ChannelDetailsHeader,
  ChannelListFooterLoadingIndicator,
  ChannelListHeaderErrorIndicator,
  ChannelListHeaderNetworkDownIndicator,
  ChannelListLoadingIndicator,
  ChannelPreview: ChannelPreviewView,
  ChannelPreviewLastMessage: ChannelLastMessagePreview,
  ChannelPreviewMessage,
  ChannelPreviewMessageDeliveryStatus: ChannelMessagePreviewDeliveryStatus,
  ChannelPreviewMutedStatus,
  ChannelPreviewPinnedStatus,
  ChannelPreviewStatus,
  ChannelPreviewTitle,
  ChannelPreviewTypingIndicator,
  ChannelPreviewUnreadCount,
  Skeleton,
};
