/*
 * Draws the channel list view in each state of loading, failure and emptiness, without loading
 * anything. The states are plain props laid over a loaded list with one channel. A single context,
 * whose actions do nothing, serves all the lists.
 */
import { useState } from 'react';
import {
  ChannelListHeaderNetworkDownIndicator,
  ChannelListView,
  type ChannelListViewProps,
  ChannelsProvider,
} from '../../chat';
import { useCreateChannelsContext } from '../../chat/testing/workbench';
import { ChannelPaginator } from '../../clients/chat';
import { useFakeChannel } from '../fakeChat';
import { State, States } from '../States';

const error = new Error('Something went wrong.');
const idle = async () => {};

const LOADED = {
  channelListInitialized: true,
  hasNextPage: false,
  loadingChannels: false,
  loadingNextPage: false,
  refreshing: false,
};
/**
 * Laid over LOADED, this takes back both the flag and the channels. It makes the difference
 * between the two failures: an error with it belongs to the first page, an error without it to a
 * later one.
 */
const NOT_LOADED = { channelListInitialized: false, channels: null };

export default function ChannelListStates() {
  const channel = useFakeChannel();
  // The initialiser function runs on the first render only, so the paginator stays the same object
  // through later ones.
  const [paginator] = useState(() => new ChannelPaginator({ client: channel.getClient(), id: 'states' }));
  const context = useCreateChannelsContext({
    loadNextPage: idle,
    numberOfSkeletons: 2,
    paginator,
    refreshList: idle,
    reloadList: idle,
    swipeActionsEnabled: false,
  });
  // The props come last and so override both LOADED and the one channel; 'Empty' relies on this to
  // pass an empty array.
  const state = (name: string, height: number, props: Partial<ChannelListViewProps>) => (
    <State edgeToEdge height={height} name={name}>
      <ChannelListView {...LOADED} channels={[channel]} {...props} />
    </State>
  );

  return (
    <ChannelsProvider value={context}>
      <States>
        {state('Loading', 162, { ...NOT_LOADED, loadingChannels: true })}
        {state('Empty', 100, { channels: [] })}
        {state('The first page failed', 100, { ...NOT_LOADED, error })}
        {state('A later page failed', 81, { error })}
        {state('Loading the next page', 126, { loadingNextPage: true })}
        {state('Refreshing', 81, { refreshing: true })}
        <State edgeToEdge name="No connection">
          <ChannelListHeaderNetworkDownIndicator />
        </State>
      </States>
    </ChannelsProvider>
  );
}
