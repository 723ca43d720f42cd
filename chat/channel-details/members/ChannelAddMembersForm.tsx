/*
 * Lets somebody with the right to do so pick people and add them to the channel. The button opens
 * the form, and the form wraps its header and content in one ChannelAddMembersProvider. The two
 * parts never talk directly: the content toggles user ids in the provider's selection store, and
 * the header watches that store and calls the provider's submit. Header and content are taken from
 * the components context, so either can be replaced as long as it works with the same store.
 */
import { useCallback } from 'react';
import type { FlatListProps, StyleProp, ViewStyle } from 'react-native';
import type { ChatUser, SearchSource } from '../../../clients/chat';
import { useCanAddMembersToChannel } from '../../channel-list/actions/channelFacts';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { given } from '../../root/contexts/withInputs';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { useTheme } from '../../theme/ThemeContext';
import { EmptySearchResult } from '../../ui/indicators/emptyLists';
import { NotificationList } from '../../ui/notifications/NotificationList';
import { FormButton } from '../parts/ChannelDetailsModal';
import { FormHeader } from '../parts/FormHeader';
import { SearchableList } from '../parts/SearchableList';
import { UserListLoadingSkeleton } from '../parts/skeletons';
import { useFirstSearch, useSearchList } from '../parts/useSearchList';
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

/**
 * Without the right to add members the button is not drawn at all. The form itself is looked up in
 * the components context and created when FormButton asks for it.
 */
export function ChannelAddMembersButton({ variant = 'text', ...props }: ChannelAddMembersButtonProps) {
  const { t } = useTranslationContext();
  const title = useTitle();
  const { ChannelAddMembersForm: Form, icons } = useComponentsContext();
  // The hook sits inside the condition but runs on each render. No hook may be added below this
  // line, as it would be skipped whenever null is returned.
  if (!useCanAddMembersToChannel(useChannelDetailsContext().channel)) return null;
  // The icon variant has no visible text and the text variant has no icon. Both share the
  // accessibility label key set below.
  const look =
    variant === 'icon'
      ? ({ iconOnly: true, LeadingIcon: icons.UserAdd, size: 'md' } as const)
      : ({ label: t('channelDetails.addMembers.label', 'Add'), size: 'sm' } as const);
  // The caller's props come after the look but before the label key, title and form, so those
  // three can't be overridden through them.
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

/**
 * Confirming is possible once at least one person is selected, and is disabled again if the last
 * one is deselected.
 */
export function ChannelAddMembersFormHeader({ onClose }: ChannelAddMembersFormHeaderProps) {
  const { confirmButton } = useTheme().theme.channelDetails.memberSection;
  const { t } = useTranslationContext();
  const { selectionStore, submit } = useChannelAddMembersContext();
  return (
    <FormHeader
      accessibilityLabel={t('channelDetails.addMembers.confirm.accessibilityLabel', 'Confirm add members')}
      canSubmit={!useIsSelectionEmpty(selectionStore)}
      onClose={onClose}
      style={confirmButton}
      submit={submit}
      testID="channel-details-add-members-confirm-button"
      title={useTitle()}
    />
  );
}

/**
 * Has to be rendered under the provider, which supplies both the people to search and the store
 * that records who was picked.
 */
export function ChannelAddMembersFormContent({ additionalFlatListProps }: ChannelAddMembersFormContentProps) {
  const { addMembers } = useTheme().theme.channelDetails;
  const { t } = useTranslationContext();
  const { searchSource, selectionStore } = useChannelAddMembersContext();
  const { items, loading, onChangeText, paging } = useSearchList(searchSource, {
    emitter: 'AddChannelMembers',
    message: t('channelDetails.addMembers.load.error', 'Failed to load users'),
    type: 'api:channel:query-users:failed',
  });
  // Runs a search as the form opens, so that there are people to choose from before anything is
  // typed.
  useFirstSearch(searchSource, '');
  // The store is the one dependency, because each row subscribes to its own selected state. A
  // toggle can thus redraw the row concerned without a new renderItem for the whole list.
  const renderItem = useCallback(
    ({ item }: { item: ChatUser }) => (
      <AddMemberSearchResultItem onPress={({ id }) => selectionStore.toggle(id)} user={item} />
    ),
    [selectionStore],
  );
  // Shown when the list has no rows and nothing is loading; during a search the skeleton takes its
  // place.
  const nobody = (
    <EmptySearchResult label={t('channelDetails.addMembers.noUserFound.label', 'No user found')} />
  );
  const accessibilityLabel = t('channelDetails.addMembers.search.accessibilityLabel', 'Search users to add');

  // The search input gets no value, so its text isn't driven from here, and onChangeText just
  // reports what is typed. The extra list props are spread last and win over the settings above
  // them.
  return (
    <SearchableList
      {...paging}
      data={items}
      keyExtractor={keyOf}
      ListEmptyComponent={loading ? UserListLoadingSkeleton : nobody}
      renderItem={renderItem}
      search={{ accessibilityLabel, onChangeText }}
      slots={addMembers}
      testID="channel-add-members-list"
      {...given(additionalFlatListProps)}
    />
  );
}

/**
 * A channel without a cid gets no form. The check comes after both context hooks, and the provider
 * with its store is mounted below it. Just the header needs onClose; the content has no way to
 * close the form.
 */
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
