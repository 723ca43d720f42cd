import { createContext, type ProviderProps, use } from 'react';
import type { FlatList, FlatListProps } from 'react-native';
import type { ChannelPaginator, ChatChannel } from '../../../clients/chat';
import type { GetChannelActionItems } from '../../channel-list/actions/useChannelActionItems';
import { useAlike } from '../steadyInputs';
import { createScopedContext, requireProvided, useRequiredContext, withDocumentation } from './scopedContext';

export type MarkPosition = 'inlineTitle' | 'trailingBottom';

/** What the channel list hands to its rows and indicators. */
export interface ChannelsContextValue {
  /** Laid over the list's own properties last. */
  additionalFlatListProps: Partial<FlatListProps<ChatChannel>>;
  /** Rewrites the actions of each row. */
  getChannelActionItems?: GetChannelActionItems | null;
  /** How near the end the next page is asked for, in heights of the list. */
  loadMoreThreshold: number;
  loadNextPage: () => Promise<void>;
  /** The highest number that an unread badge shows. */
  maxUnreadCount: number;
  mutedStatusPosition: MarkPosition;
  numberOfSkeletons: number;
  onSelect?: (channel: ChatChannel) => void;
  paginator: ChannelPaginator;
  pinnedStatusPosition: MarkPosition;
  /** Loads the first page again, at most once in five seconds unless the last query failed. */
  refreshList: () => Promise<void>;
  reloadList: () => Promise<void>;
  setFlatListRef: (list: FlatList<ChatChannel> | null) => void;
  /** Without it rows have neither swipe buttons nor a sheet. */
  swipeActionsEnabled: boolean;
}

const MISSING = withDocumentation(
  'The useChannelsContext hook was called outside of the ChannelsContext provider. Make sure you have configured ChannelList component correctly',
);

export const ChannelsContext = createScopedContext<ChannelsContextValue>('ChannelsContext');
export const useChannelsContext = () => useRequiredContext(ChannelsContext, MISSING);

type RowSettings = Pick<
  ChannelsContextValue,
  'maxUnreadCount' | 'mutedStatusPosition' | 'onSelect' | 'pinnedStatusPosition' | 'swipeActionsEnabled'
>;

const RowSettingsContext = createContext<RowSettings | undefined>(undefined);

/** What a row at rest reads. It stands apart, so that what only the list needs draws no row anew. */
export const useRowSettings = (): RowSettings =>
  use(RowSettingsContext) ?? requireProvided(use(ChannelsContext), MISSING);

export function ChannelsProvider({ children, value }: ProviderProps<ChannelsContextValue>) {
  const { maxUnreadCount, mutedStatusPosition, onSelect, pinnedStatusPosition, swipeActionsEnabled } = value;
  const rowSettings = useAlike({
    maxUnreadCount,
    mutedStatusPosition,
    onSelect,
    pinnedStatusPosition,
    swipeActionsEnabled,
  });
  return (
    <ChannelsContext value={value}>
      <RowSettingsContext value={rowSettings}>{children}</RowSettingsContext>
    </ChannelsContext>
  );
}
