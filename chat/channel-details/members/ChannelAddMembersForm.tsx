import { useCallback } from 'react';
import { FlatList, type FlatListProps, type StyleProp, View, type ViewStyle } from 'react-native';
import type { ChatUser, SearchSource } from '../../../clients/chat';
import { useCanAddMembersToChannel } from '../../channel-list/actions/channelFacts';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { createStyles } from '../../theme/createStyles';
import { primitives } from '../../theme/tokens/primitives';
import { EmptySearchResult } from '../../ui/indicators/emptyLists';
import { SearchInput } from '../../ui/inputs/SearchInput';
import { NotificationList } from '../../ui/notifications/NotificationList';
import { listStyles } from '../look';
import { FormButton } from '../parts/ChannelDetailsModal';
import { FormHeader } from '../parts/FormHeader';
import { UserListLoadingSkeleton } from '../parts/skeletons';
import { BESIDE_KEYBOARD, useFirstSearch, useSearchList } from '../parts/useSearchList';
import { ChannelAddMembersProvider, useChannelAddMembersContext } from '../state/ChannelAddMembersContext';
import { useChannelDetailsContext } from '../state/ChannelDetailsContext';
import { useIsSelectionEmpty } from '../state/SelectionStore';
import { AddMemberSearchResultItem } from './AddMemberSearchResultItem';

export interface ChannelAddMembersButtonProps {
  /** Called in place of opening the form. */
  onPress?: () => void;
  style?: StyleProp<ViewStyle>;
  testID?: string;
  variant?: 'icon' | 'text';
}

export interface ChannelAddMembersFormHeaderProps {
  onClose: () => void;
}

export interface ChannelAddMembersFormContentProps {
  additionalFlatListProps?: Partial<FlatListProps<ChatUser>>;
}

export interface ChannelAddMembersFormProps extends ChannelAddMembersFormHeaderProps {
  /** In place of the search among all people. */
  searchSource?: SearchSource<ChatUser>;
}

const keyOf = ({ id }: ChatUser) => id;

const useTitle = () => useTranslationContext().t('channelDetails.addMembers.title', 'Add Members');

export function ChannelAddMembersButton({ variant = 'text', ...props }: ChannelAddMembersButtonProps) {
  const { t } = useTranslationContext();
  const title = useTitle();
  const { ChannelAddMembersForm: Form, icons } = useComponentsContext();
  if (!useCanAddMembersToChannel(useChannelDetailsContext().channel)) return null;
  const look =
    variant === 'icon'
      ? ({ iconOnly: true, LeadingIcon: icons.UserAdd, size: 'md' } as const)
      : ({ label: t('channelDetails.addMembers.label', 'Add'), size: 'sm' } as const);
  return (
    <FormButton
      {...look}
      {...props}
      accessibilityLabelKey="channelDetails.addMembers.accessibilityLabel"
      formTitle={title}
      renderForm={(onClose) => <Form onClose={onClose} />}
    />
  );
}

export function ChannelAddMembersFormHeader({ onClose }: ChannelAddMembersFormHeaderProps) {
  const styles = useStyles();
  const { t } = useTranslationContext();
  const { selectionStore, submit } = useChannelAddMembersContext();
  return (
    <FormHeader
      accessibilityLabel={t('channelDetails.addMembers.confirm.accessibilityLabel', 'Confirm add members')}
      canSubmit={!useIsSelectionEmpty(selectionStore)}
      onClose={onClose}
      style={styles.confirmButton}
      submit={submit}
      testID="channel-details-add-members-confirm-button"
      title={useTitle()}
    />
  );
}

export function ChannelAddMembersFormContent({ additionalFlatListProps }: ChannelAddMembersFormContentProps) {
  const styles = useStyles();
  const { t } = useTranslationContext();
  const { searchSource, selectionStore } = useChannelAddMembersContext();
  const { items, loading, onChangeText, paging } = useSearchList(searchSource, {
    emitter: 'AddChannelMembers',
    message: t('channelDetails.addMembers.load.error', 'Failed to load users'),
    type: 'api:channel:query-users:failed',
  });
  useFirstSearch(searchSource, '');
  const renderItem = useCallback(
    ({ item }: { item: ChatUser }) => (
      <AddMemberSearchResultItem onPress={({ id }) => selectionStore.toggle(id)} user={item} />
    ),
    [selectionStore],
  );
  const nobody = (
    <EmptySearchResult label={t('channelDetails.addMembers.noUserFound.label', 'No user found')} />
  );

  return (
    <View style={styles.container}>
      <SearchInput
        accessibilityLabel={t('channelDetails.addMembers.search.accessibilityLabel', 'Search users to add')}
        onChangeText={onChangeText}
      />
      <FlatList
        {...BESIDE_KEYBOARD}
        {...paging}
        contentContainerStyle={styles.listContent}
        data={items}
        keyExtractor={keyOf}
        ListEmptyComponent={loading ? UserListLoadingSkeleton : nobody}
        renderItem={renderItem}
        style={styles.list}
        testID="channel-add-members-list"
        {...additionalFlatListProps}
      />
    </View>
  );
}

export function ChannelAddMembersForm({ onClose, searchSource }: ChannelAddMembersFormProps) {
  const { ChannelAddMembersFormContent: Content, ChannelAddMembersFormHeader: Header } =
    useComponentsContext();
  if (!useChannelDetailsContext().channel.cid) return null;
  return (
    <ChannelAddMembersProvider searchSource={searchSource}>
      <Header onClose={onClose} />
      <Content />
      <NotificationList />
    </ChannelAddMembersProvider>
  );
}

const useStyles = createStyles(({ channelDetails }) => ({
  ...listStyles(channelDetails.addMembers, primitives.spacing3xl),
  confirmButton: channelDetails.memberSection.confirmButton,
}));
