/*
 * Holds the shared state for adding members: a search source, the selection and a submit function
 * that sends the selection to the channel. The outer provider sets up a notification target and
 * the inner one creates the value beneath it, once per mount. It needs the chat context and the
 * channel details context above it.
 */
import { type PropsWithChildren, useState } from 'react';
import type { ChatUser, SearchSource } from '../../../clients/chat';
import { useChannelActions } from '../../channel-list/actions/useChannelActions';
import { useChatContext } from '../../root/contexts/ChatContext';
import { createScopedContext, useRequiredContext } from '../../root/contexts/scopedContext';
import { DetailsTarget, useChannelDetailsContext } from './ChannelDetailsContext';
import { SelectionStore } from './SelectionStore';
import { searchUsers } from './searchSources';

export interface ChannelAddMembersContextValue {
  searchSource: SearchSource<ChatUser>;
  selectionStore: SelectionStore;
  /** Adds the selected people. Rejects if that failed, which the user has been told by then. */
  submit: () => Promise<void>;
}

export type ChannelAddMembersProviderProps = PropsWithChildren<{
  /** In place of the search among all people. Read at mount only. */
  searchSource?: SearchSource<ChatUser>;
}>;

const MISSING =
  'The useChannelAddMembersContext hook was called outside of the ChannelAddMembersContext provider. Render the add-members UI inside a ChannelAddMembersProvider.';

export const ChannelAddMembersContext =
  createScopedContext<ChannelAddMembersContextValue>('ChannelAddMembersContext');
export const useChannelAddMembersContext = () => useRequiredContext(ChannelAddMembersContext, MISSING);

/**
 * Kept apart from the exported provider so that its hooks run below the DetailsTarget; a component
 * can't read a context that it renders itself.
 */
function Provider({ children, searchSource }: ChannelAddMembersProviderProps) {
  const { client } = useChatContext();
  const { addMembers } = useChannelActions(useChannelDetailsContext().channel);
  // The initializer runs once, so the value keeps its identity and the selection survives renders.
  // Submit keeps the addMembers of the first render, so another channel needs a new mount.
  const [value] = useState(() => {
    const selectionStore = new SelectionStore();
    async function submit() {
      const errors: unknown[] = [];
      // Read at the time of the call, so it holds the latest selection, copied into an array.
      const ids = [...selectionStore.state.getLatestValue().selectedIds];
      // A failure arrives through the callback, and the array carries it out to the throw below.
      // Checking the length catches even an error value that is undefined.
      await addMembers(ids, { onFailure: (error) => errors.push(error) });
      if (errors.length) throw errors[0];
    }
    return { searchSource: searchSource ?? searchUsers(client), selectionStore, submit };
  });
  return <ChannelAddMembersContext value={value}>{children}</ChannelAddMembersContext>;
}

export function ChannelAddMembersProvider(props: ChannelAddMembersProviderProps) {
  return (
    <DetailsTarget kind="channel-add-members">
      <Provider {...props} />
    </DetailsTarget>
  );
}
