/*
 * Shows a channel's members as a searchable, paged list in which pressing a row opens a sheet of
 * actions for that member. The outer component puts the search source into a scope, and the
 * content reads it back from context, so the search box, the paging and the reloads all act on one
 * source. Items, loading flag and query come from that source's state, and text typed into the box
 * goes back into it. A change in the member count restarts the search from the first page.
 */
import { useCallback, useEffect } from 'react';
import { type FlatListProps, StyleSheet, View } from 'react-native';
import type { Member, SearchSource } from '../../../clients/chat';
import { useChannelMemberCount } from '../../channel-list/actions/channelFacts';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { given } from '../../root/contexts/withInputs';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { useTheme } from '../../theme/ThemeContext';
import { primitives } from '../../theme/tokens/primitives';
import { EmptySearchResult } from '../../ui/indicators/emptyLists';
import type { SearchInputProps } from '../../ui/inputs/SearchInput';
import { NotificationList } from '../../ui/notifications/NotificationList';
import { SearchableList } from '../parts/SearchableList';
import { MemberListLoadingSkeleton } from '../parts/skeletons';
import { useSearchList } from '../parts/useSearchList';
import { useChannelDetailsContext } from '../state/ChannelDetailsContext';
import { ChannelMemberListProvider, ListScope, useChannelMemberListContext } from '../state/listContexts';
import { useMemberSheet } from './ChannelMemberActionsSheet';

export interface ChannelMemberListProps {
  additionalFlatListProps?: Partial<FlatListProps<Member>>;
  searchInputProps?: SearchInputProps;
  /** In place of the search among the channel's members. */
  searchSource?: SearchSource<Member>;
}

/**
 * Takes the id of the user object first and falls back to `user_id` when a member comes without
 * that object, so a row has the same key in both shapes.
 */
const keyOf = ({ user, user_id }: Member) => user?.id ?? user_id ?? '';

/** Starts from the first page whenever somebody came or went, unless a query is typed. */
function useReloading(source: SearchSource<Member>) {
  // The count is read only to make the effect below run again, since its value is not used there.
  const memberCount = useChannelMemberCount(useChannelDetailsContext().channel);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the count is only the occasion.
  useEffect(() => {
    // Read at the moment the effect runs and not subscribed to, so that typing or clearing a query
    // does not itself trigger a reload. With a query typed, the results stay as they are even when
    // the count changes.
    if (source.state.getLatestValue().searchQuery) return;
    // The reset has to come before the search, which would otherwise go on from the page already
    // reached. The effect also runs on mount, and that is what loads the first page.
    source.resetStateAndActivate();
    void source.search();
  }, [memberCount, source]);
}

function ChannelMemberListContent({ additionalFlatListProps, searchInputProps }: ChannelMemberListProps) {
  const { memberList } = useTheme().theme.channelDetails;
  const { t } = useTranslationContext();
  const { ChannelMemberItem } = useComponentsContext();
  const { searchSource } = useChannelMemberListContext();
  const { items, loading, onChangeText, paging, searchQuery } = useSearchList(searchSource, {
    emitter: 'ChannelMemberList',
    message: t('channelDetails.memberList.load.error', 'Failed to load members'),
    type: 'api:channel:query-members:failed',
  });
  // Stands after `useSearchList` because React runs the effects of a component in order: the
  // source's subscriptions are registered before the first search starts.
  useReloading(searchSource);
  const { select, sheet } = useMemberSheet();
  // Kept stable so that the list does not get a new renderer on each change of the search state.
  const renderItem = useCallback(
    ({ item }: { item: Member }) => (
      <View style={styles.row}>
        <ChannelMemberItem member={item} onPress={select} />
      </View>
    ),
    [ChannelMemberItem, select],
  );
  const nobody = (
    <EmptySearchResult label={t('channelDetails.memberList.noMembersFound.label', 'No members found')} />
  );
  // The caller's properties come last, so an `onChangeText` or `value` among them replaces the
  // link to the search source.
  const search = {
    accessibilityLabel: t('channelDetails.memberList.search.accessibilityLabel', 'Search members'),
    onChangeText,
    value: searchQuery,
    ...given(searchInputProps),
  };

  // The skeleton shows only while loading with `items` still undefined. An empty array, as after a
  // query without matches, shows `nobody` even during a further load. The caller's list properties
  // are spread last and win over those set here.
  return (
    <SearchableList
      {...paging}
      data={items}
      keyExtractor={keyOf}
      ListEmptyComponent={loading && !items ? MemberListLoadingSkeleton : nobody}
      renderItem={renderItem}
      search={search}
      slots={memberList}
      testID="channel-member-list"
      {...given(additionalFlatListProps)}
    >
      {sheet}
      <NotificationList />
    </SearchableList>
  );
}

/**
 * `searchSource` goes to the scope alone, and the content below must be rendered inside it to find
 * its source.
 */
export function ChannelMemberList({ searchSource, ...props }: ChannelMemberListProps) {
  return (
    <ListScope kind="channel-member-list" Provider={ChannelMemberListProvider} searchSource={searchSource}>
      <ChannelMemberListContent {...props} />
    </ListScope>
  );
}

const styles = StyleSheet.create({ row: { paddingHorizontal: primitives.spacingXxs } });
