/*
 * Puts a paginator's channels on screen. The paging hook yields the channels, their loading state
 * and the three list operations, and these part ways: operations and settings go into a memoized
 * context, while channels and state reach the view as props. A new page therefore does not renew
 * the context by itself. The providers around the view also set the notification target and serve
 * swiping and the channel sheet.
 */
import { useEffect, useMemo, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { type ChatChannel, generateRandomId } from '../../../clients/chat';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { type ChannelsContextValue, ChannelsProvider } from '../../root/contexts/ChannelsContext';
import { useChatContext } from '../../root/contexts/ChatContext';
import { NotificationTargetProvider } from '../../root/notifications/NotificationTargetContext';
import { useStableCallback } from '../../root/useStableCallback';
import { SwipeRegistryProvider } from '../../ui/swipe/SwipeRegistryContext';
import { ChannelSheetProvider } from '../sheet/ChannelSheetProvider';
import { ChannelListView } from './ChannelListView';
import { usePaginatedChannels } from './usePaginatedChannels';

/**
 * The list makes these three itself from the paginator, so `Settings` leaves them out and an app
 * cannot pass them as props.
 */
type ListOperations = Pick<ChannelsContextValue, 'loadNextPage' | 'refreshList' | 'reloadList'>;
type Settings = Partial<Omit<ChannelsContextValue, keyof ListOperations>> &
  Pick<ChannelsContextValue, 'paginator'>;

export interface ChannelListProps extends Settings {
  /** The list draws its result in place of the paginator's channels. */
  channelRenderFilterFn?: (channels: ChatChannel[]) => ChatChannel[];
  /** Names the place in which the list's notifications show. */
  notificationHostId?: string;
}

/**
 * One shared object, because a literal `{}` as the default would be new at each render and would
 * defeat the memo below.
 */
const NO_PROPS = {};

/** Every row reads some of it, so what an app writes inline must not renew that. */
export function useCreateChannelsContext({
  additionalFlatListProps = NO_PROPS,
  getChannelActionItems,
  loadMoreThreshold = 0.1,
  loadNextPage,
  maxUnreadCount = 255,
  mutedStatusPosition = 'inlineTitle',
  numberOfSkeletons = 8,
  paginator,
  pinnedStatusPosition = 'inlineTitle',
  refreshList,
  reloadList,
  swipeActionsEnabled = true,
  ...handlers
}: Settings & ListOperations): ChannelsContextValue {
  const select = useStableCallback((channel: ChatChannel) => handlers.onSelect?.(channel));
  // Stays undefined when the app gives no handler, so a reader of the context can tell that case
  // apart. Only a change between some handler and none renews the context.
  const onSelect = handlers.onSelect && select;
  const setFlatListRef: ChannelsContextValue['setFlatListRef'] = useStableCallback((list) => {
    handlers.setFlatListRef?.(list);
  });
  // A field added to the object must be added to the dependencies too, or readers keep its old
  // value until another dependency changes.
  return useMemo(
    () => ({
      additionalFlatListProps,
      getChannelActionItems,
      loadMoreThreshold,
      loadNextPage,
      maxUnreadCount,
      mutedStatusPosition,
      numberOfSkeletons,
      onSelect,
      paginator,
      pinnedStatusPosition,
      refreshList,
      reloadList,
      setFlatListRef,
      swipeActionsEnabled,
    }),
    [
      additionalFlatListProps,
      getChannelActionItems,
      loadMoreThreshold,
      loadNextPage,
      maxUnreadCount,
      mutedStatusPosition,
      numberOfSkeletons,
      onSelect,
      paginator,
      pinnedStatusPosition,
      refreshList,
      reloadList,
      setFlatListRef,
      swipeActionsEnabled,
    ],
  );
}

/** The paginator's channels, page by page. It stands inside `Chat`. */
export function ChannelList({ channelRenderFilterFn, notificationHostId, ...settings }: ChannelListProps) {
  const { channelManager } = useChatContext().client;
  const { NotificationList } = useComponentsContext();
  // The initializer runs once, so the id lasts as long as this list is mounted.
  const [ownHostId] = useState(() => `channel-list:${generateRandomId()}`);
  // What `registerSubscriptions` returns becomes the effect's cleanup. It runs on unmount, and
  // before registering again when the client brings another manager.
  useEffect(() => channelManager.registerSubscriptions(), [channelManager]);

  const { channels, loadNextPage, refreshList, reloadList, ...state } = usePaginatedChannels(settings);
  const context = useCreateChannelsContext({ ...settings, loadNextPage, refreshList, reloadList });

  // An app's filter is called with an empty array while there are no channels yet, so it needs no
  // null check; without a filter the view gets null then. The sheet reads `swipeActionsEnabled`
  // from the context and not from the props, since the default of true is filled in there.
  return (
    <NotificationTargetProvider hostId={notificationHostId ?? ownHostId} panel="channel-list">
      <ChannelsProvider value={context}>
        <SwipeRegistryProvider>
          <ChannelSheetProvider enabled={context.swipeActionsEnabled}>
            <View style={styles.container}>
              <ChannelListView
                {...state}
                channels={channelRenderFilterFn?.(channels ?? []) ?? channels ?? null}
              />
              <NotificationList />
            </View>
          </ChannelSheetProvider>
        </SwipeRegistryProvider>
      </ChannelsProvider>
    </NotificationTargetProvider>
  );
}

const styles = StyleSheet.create({ container: { flex: 1 } });
