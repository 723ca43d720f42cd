import type { ComponentType, RefObject } from 'react';
import type { FlatListProps } from 'react-native';
import type { ChatChannel, ChatThread, DravelChat } from '../../../clients/chat';
import type { ConversationListHandle } from '../../../platform';
import type { AttachmentPickerStore } from '../../root/AttachmentPickerStore';
import type { MessageInputHeightStore } from '../../root/MessageInputHeightStore';
import type { ConversationList } from '../../root/native/types';
import type { ThemeStyle } from '../../theme/defaultTheme';
import type { InlineLoadingMoreIndicatorProps } from '../rows/loadingIndicators';
import type { MarkRead } from '../useMarkRead';
import type { MessageListItemWithNeighbours } from './rowRecords';

export type ListRef = RefObject<ConversationListHandle | null>;

type RowListProps = Omit<FlatListProps<MessageListItemWithNeighbours>, 'CellRendererComponent'>;

/** The caller's properties, completed from the contexts of the channel screen. */
export interface MessageListSettings {
  /** Replace the list's own settings; styles and the layout, size and accessibility handlers join them. */
  additionalFlatListProps?: Partial<RowListProps>;
  /** With false the registry's layout transition of the list is not used. */
  animateLayout?: boolean;
  attachmentPickerStore: AttachmentPickerStore;
  channel: ChatChannel;
  client: DravelChat;
  closePicker: () => void;
  /** The channel is frozen. */
  disabled: boolean;
  disableTypingIndicator?: boolean;
  /** Without one nothing is drawn. */
  FlatList: ConversationList | null;
  /** Replaces the indicator, or a thread's parent message, at the older end. */
  FooterComponent?: ComponentType<InlineLoadingMoreIndicatorProps>;
  /** Replaces all that stands at the newer end. */
  HeaderComponent?: ComponentType;
  hideStickyDateHeader: boolean;
  /** With false the newest message stands at the top. */
  inverted?: boolean;
  /** For messages that arrive many times a second: one update a frame, and following from farther away. */
  isLiveStreaming?: boolean;
  markRead: MarkRead;
  /** The composer floats over the list's newest end. */
  messageInputFloating: boolean;
  messageInputHeightStore: MessageInputHeightStore;
  myMessageTheme?: ThemeStyle;
  noGroupByUser: boolean;
  onListScroll?: RowListProps['onScroll'];
  onThreadSelect?: (thread: ChatThread) => void;
  /** Notifications of cancelled uploads are not shown. */
  pendingUploadsEnabled: boolean;
  /** The user may send read events here. */
  readEvents: boolean;
  /** Receives the list when it mounts, and null when it goes. */
  setFlatListRef?: (list: ConversationListHandle | null) => void;
  thread?: ChatThread;
}

export type MessageListProps = Partial<MessageListSettings>;
