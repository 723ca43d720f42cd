import type { ComponentType, RefObject } from 'react';
import type { Message } from '../../../clients/chat';
import type { RecyclingListHandle, RecyclingListProps } from '../../../platform';
import type { MessageListProps } from '../list/types';
import type { InlineLoadingMoreIndicatorProps } from '../rows/loadingIndicators';

export type RecyclingListRef = RefObject<RecyclingListHandle<Message> | null>;

type OfTheInvertedList =
  | 'additionalFlatListProps'
  | 'animateLayout'
  | 'FlatList'
  | 'FooterComponent'
  | 'HeaderComponent'
  | 'inverted'
  | 'setFlatListRef';

export interface MessageFlashListProps extends Omit<MessageListProps, OfTheInvertedList> {
  /** Replace the list's own settings; styles and the accessibility settings join them. */
  additionalFlashListProps?: Partial<RecyclingListProps<Message>>;
  /** Replaces all that stands at the newer end. */
  FooterComponent?: ComponentType;
  /** Whether the screen is about to jump to a message; the list then doesn't go to its end first. */
  hasPendingInitialTargetLoad?: () => boolean;
  /** Replaces the indicator, or a thread's parent message, at the older end. */
  HeaderComponent?: ComponentType<InlineLoadingMoreIndicatorProps>;
  /** Receives the list when it mounts, and null when it goes. */
  setFlatListRef?: (list: RecyclingListHandle<Message> | null) => void;
}
