import { useCallback, useEffect } from 'react';
import { FlatList, type FlatListProps, View } from 'react-native';
import type { Member, SearchSource } from '../../../clients/chat';
import { useChannelMemberCount } from '../../channel-list/actions/channelFacts';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { createStyles } from '../../theme/createStyles';
import { primitives } from '../../theme/tokens/primitives';
import { EmptySearchResult } from '../../ui/indicators/emptyLists';
import { SearchInput, type SearchInputProps } from '../../ui/inputs/SearchInput';
import { NotificationList } from '../../ui/notifications/NotificationList';
import { listStyles } from '../look';
import { MemberListLoadingSkeleton } from '../parts/skeletons';
import { BESIDE_KEYBOARD, useSearchList } from '../parts/useSearchList';
import { DetailsTarget, useChannelDetailsContext } from '../state/ChannelDetailsContext';
import { ChannelMemberListProvider, useChannelMemberListContext } from '../state/listContexts';
import { useMemberSheet } from './ChannelMemberActionsSheet';

export interface ChannelMemberListProps {
  additionalFlatListProps?: Partial<FlatListProps<Member>>;
  searchInputProps?: SearchInputProps;
  /** In place of the search among the channel's members. */
  searchSource?: SearchSource<Member>;
}

const keyOf = ({ user, user_id }: Member) => user?.id ?? user_id ?? '';

/** Starts from the first page whenever somebody came or went, unless a query is typed. */
function useReloading(source: SearchSource<Member>) {
  const memberCount = useChannelMemberCount(useChannelDetailsContext().channel);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the count is only the occasion.
  useEffect(() => {
    if (source.state.getLatestValue().searchQuery) return;
    source.resetStateAndActivate();
    void source.search();
  }, [memberCount, source]);
}

function ChannelMemberListContent({ additionalFlatListProps, searchInputProps }: ChannelMemberListProps) {
  const styles = useStyles();
  const { t } = useTranslationContext();
  const { ChannelMemberItem } = useComponentsContext();
  const { searchSource } = useChannelMemberListContext();
  const { items, loading, onChangeText, paging, searchQuery } = useSearchList(searchSource, {
    emitter: 'ChannelMemberList',
    message: t('channelDetails.memberList.load.error', 'Failed to load members'),
    type: 'api:channel:query-members:failed',
  });
  useReloading(searchSource);
  const { select, sheet } = useMemberSheet();
  const renderItem = useCallback(
    ({ item }: { item: Member }) => (
      <View style={styles.row}>
        <ChannelMemberItem member={item} onPress={select} />
      </View>
    ),
    [ChannelMemberItem, select, styles],
  );
  const nobody = (
    <EmptySearchResult label={t('channelDetails.memberList.noMembersFound.label', 'No members found')} />
  );

  return (
    <View style={styles.container}>
      <SearchInput
        accessibilityLabel={t('channelDetails.memberList.search.accessibilityLabel', 'Search members')}
        onChangeText={onChangeText}
        value={searchQuery}
        {...searchInputProps}
      />
      <FlatList
        {...BESIDE_KEYBOARD}
        {...paging}
        contentContainerStyle={styles.listContent}
        data={items}
        keyExtractor={keyOf}
        ListEmptyComponent={loading && !items ? MemberListLoadingSkeleton : nobody}
        renderItem={renderItem}
        style={styles.list}
        testID="channel-member-list"
        {...additionalFlatListProps}
      />
      {sheet}
      <NotificationList />
    </View>
  );
}

export function ChannelMemberList({ searchSource, ...props }: ChannelMemberListProps) {
  const { channel } = useChannelDetailsContext();
  if (!channel.cid) return null;
  return (
    <ChannelMemberListProvider channel={channel} searchSource={searchSource}>
      <DetailsTarget kind="channel-member-list">
        <ChannelMemberListContent {...props} />
      </DetailsTarget>
    </ChannelMemberListProvider>
  );
}

const useStyles = createStyles(({ channelDetails }) => ({
  ...listStyles(channelDetails.memberList, primitives.spacing3xl),
  row: { paddingHorizontal: primitives.spacingXxs },
}));
