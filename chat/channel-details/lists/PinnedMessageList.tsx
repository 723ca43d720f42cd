/*
 * Lists a channel's pinned messages with a search field above them. PinnedMessageList places the
 * search source in a ListScope, and the content beneath it reads the source, runs the first search
 * and passes items and paging to SearchableList. An empty list can mean two things, no pins at all
 * or no match for the query, and hasNoPins tells them apart for both the empty view and the search
 * field.
 */
import { useCallback } from 'react';
import type { FlatListProps } from 'react-native';
import type { Message, SearchSource } from '../../../clients/chat';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { given } from '../../root/contexts/withInputs';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { useTheme } from '../../theme/ThemeContext';
import { EmptyList, EmptySearchResult } from '../../ui/indicators/emptyLists';
import type { SearchInputProps } from '../../ui/inputs/SearchInput';
import { NotificationList } from '../../ui/notifications/NotificationList';
import { SearchableList } from '../parts/SearchableList';
import { PinnedMessageListLoadingSkeleton } from '../parts/skeletons';
import { useFirstSearch, useOnceTrue, useSearchList } from '../parts/useSearchList';
import { useChannelDetailsContext } from '../state/ChannelDetailsContext';
import {
  ChannelPinnedMessageListProvider,
  ListScope,
  useChannelPinnedMessageListContext,
} from '../state/listContexts';

export interface PinnedMessageListProps {
  additionalFlatListProps?: Partial<FlatListProps<Message>>;
  searchInputProps?: SearchInputProps;
  /** In place of the search for the channel's pinned messages. */
  searchSource?: SearchSource<Message>;
}

/**
 * Message ids suffice as keys because each message makes one row, unlike the attachment lists,
 * where one message can make several.
 */
const keyOf = ({ id }: Message) => id;

/**
 * Without pins at all, the reader gets a hint on how to pin a message. Otherwise the same title
 * appears as a plain search result, since the hint would mislead somebody whose query just found
 * nothing.
 */
function NothingPinned({ hasNoPins }: { hasNoPins: boolean }) {
  const { t } = useTranslationContext();
  const { icons } = useComponentsContext();
  const title = t('channelDetails.pinnedMessageList.empty.title', 'No pinned messages');
  if (!hasNoPins) return <EmptySearchResult label={title} />;
  const hint = t(
    'channelDetails.pinnedMessageList.empty.description',
    'Long-press a message to pin it to the chat',
  );
  return <EmptyList icon={icons.Pin} subtitle={hint} title={title} />;
}

function PinnedMessageListContent({ additionalFlatListProps, searchInputProps }: PinnedMessageListProps) {
  const { pinnedMessageList } = useTheme().theme.channelDetails;
  const { t } = useTranslationContext();
  const { PinnedMessageItem } = useComponentsContext();
  const { channel } = useChannelDetailsContext();
  const { searchSource } = useChannelPinnedMessageListContext();
  const { error, hasNext, items, loading, onChangeText, paging, searchQuery } = useSearchList(searchSource, {
    emitter: 'ChannelPinnedMessageList',
    message: t('channelDetails.pinnedMessageList.load.error', 'Failed to load pinned messages'),
    type: 'api:channel:query-pinned-messages:failed',
  });
  // Starts the loading when the list opens; the reader needn't type anything first.
  useFirstSearch(searchSource);
  // While a query runs, and after it failed, the items are still those of the one before.
  const isWholeAnswer = !loading && !error && !hasNext;
  // True for a finished, error-free, last page that has no items and was asked for without a
  // query. An empty answer to the query "abc" doesn't count, so the search field stays and the
  // query can be changed. Before the first answer items is undefined, its length isn't 0, and this
  // doesn't hold either.
  const hasNoPins = useOnceTrue(isWholeAnswer && !searchQuery && items?.length === 0);
  // The channel is the same for all rows, so it is bound here and each row differs just by its
  // message.
  const renderItem = useCallback(
    ({ item }: { item: Message }) => <PinnedMessageItem channel={channel} message={item} />,
    [channel, PinnedMessageItem],
  );
  // The caller's input props are spread last, so an onChangeText or value among them replaces the
  // one that drives this search.
  const search = {
    accessibilityLabel: t(
      'channelDetails.pinnedMessageList.search.accessibilityLabel',
      'Search pinned messages',
    ),
    onChangeText,
    value: searchQuery,
    ...given(searchInputProps),
  };

  // A skeleton stands in while a search is loading and there are no rows. Once there are known to
  // be no pins the search field is dropped, as there is nothing to search. The extra list props
  // come last and can override the settings above them.
  return (
    <SearchableList
      {...paging}
      data={items}
      keyExtractor={keyOf}
      ListEmptyComponent={
        loading ? PinnedMessageListLoadingSkeleton : <NothingPinned hasNoPins={hasNoPins} />
      }
      renderItem={renderItem}
      search={hasNoPins ? undefined : search}
      slots={pinnedMessageList}
      testID="pinned-message-list"
      {...given(additionalFlatListProps)}
    >
      <NotificationList />
    </SearchableList>
  );
}

export function PinnedMessageList({ searchSource, ...props }: PinnedMessageListProps) {
  return (
    <ListScope
      kind="pinned-message-list"
      Provider={ChannelPinnedMessageListProvider}
      searchSource={searchSource}
    >
      <PinnedMessageListContent {...props} />
    </ListScope>
  );
}
