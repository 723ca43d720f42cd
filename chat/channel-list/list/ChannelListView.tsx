/*
 * Draws the channels and decides what stands in their place. A failed load with nothing to show
 * gives a full error view; otherwise the rows appear with a status indicator laid over their top
 * edge. The rows first choose a kind of list, then wire it up for place keeping, refreshing and
 * paging. Paging joins two sources, the list's report of its end and the end of each load, so that
 * a short or fruitless page leads on to the next.
 */
import { useEffect, useRef } from 'react';
import { FlatList, useWindowDimensions, View } from 'react-native';
import type { ChatChannel, PagedState } from '../../../clients/chat';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import {
  useNetworkConnectionState,
  useSettledWSConnectionHealth,
} from '../../root/connection/connectionState';
import { type ChannelsContextValue, useChannelsContext } from '../../root/contexts/ChannelsContext';
import { withInputs } from '../../root/contexts/withInputs';
import { useStableCallback } from '../../root/useStableCallback';
import { useStateStore } from '../../root/useStateStore';
import { createStyles } from '../../theme/createStyles';
import { ChannelPreview } from '../row/ChannelPreview';
import { CHANNEL_ROW_HEIGHT } from '../row/ChannelPreviewView';
import { useKeptFocusOnce } from '../row/useKeptFocus';
import { EvenList } from './EvenList';
import { MovingCell } from './MovingCell';
import { PullToRefresh } from './PullToRefresh';
import { stackedRows } from './stackedRows';
import { useKeptPlace } from './useKeptPlace';
import { useRowWindow } from './useRowWindow';

type FromContext = Pick<
  ChannelsContextValue,
  | 'additionalFlatListProps'
  | 'loadMoreThreshold'
  | 'loadNextPage'
  | 'refreshList'
  | 'reloadList'
  | 'setFlatListRef'
>;

export interface ChannelListViewProps extends Partial<FromContext> {
  channelListInitialized: boolean;
  /**
   * Null means that no channels are known yet, while an empty array is a result that can be shown
   * as the empty state.
   */
  channels: ChatChannel[] | null;
  error?: Error;
  hasNextPage: boolean;
  loadingChannels: boolean;
  loadingNextPage: boolean;
  refreshing: boolean;
}

type ViewProps = ChannelListViewProps & FromContext;

const keyOf = (channel: ChatChannel) => channel.requireCid();
/**
 * Defined once outside the components, since a list that memoizes its cells compares `renderItem`
 * by reference. A new function at each render would draw every row again.
 */
const renderItem = ({ item }: { item: ChatChannel }) => <ChannelPreview channel={item} />;

function StatusIndicator({ error, refreshList }: Pick<ViewProps, 'error' | 'refreshList'>) {
  const { ChannelListHeaderErrorIndicator, ChannelListHeaderNetworkDownIndicator } = useComponentsContext();
  // Compared with false, so that a state not yet known does not count as offline.
  const isOffline = useNetworkConnectionState().isOnline === false;
  const isHealthy = useSettledWSConnectionHealth();
  // A connection problem goes before a load error, which shows only once the connection is
  // healthy.
  if (isOffline || !isHealthy) return <ChannelListHeaderNetworkDownIndicator />;
  return error ? <ChannelListHeaderErrorIndicator onPress={refreshList} /> : null;
}

const selectIsLoading = ({ isLoading }: PagedState<ChatChannel>) => isLoading;

/**
 * The list reports its end once for each height of its content. So a page that was dropped, brought no new row or
 * left room below is followed up here; and after a failure nothing is asked for, or the spinner's going would start
 * the next try.
 */
function useEndReached({
  additionalFlatListProps,
  channelListInitialized,
  channels,
  error,
  hasNextPage,
  loadNextPage,
}: ViewProps) {
  const { height } = useWindowDimensions();
  // No list has the length -1, so until the list first reports its end nothing counts as being
  // there.
  const lengthAtEnd = useRef(-1);
  // Whoever began it: after a reconnection the client itself loads the first page again.
  const isLoading = useStateStore(useChannelsContext().paginator.state, selectIsLoading);
  const isIdle = channelListInitialized && !error && !isLoading;
  // An app's own `onEndReached` takes over paging altogether. The list then calls that one, and
  // the follow-up here must not load behind its back.
  const mayLoad = isIdle && hasNextPage && !additionalFlatListProps?.onEndReached;
  const loadIfAtEnd = useStableCallback(() => {
    const length = channels?.length ?? 0;
    // These are the channels as drawn, after any filter, so a page that the filter hides entirely
    // still leaves room and leads to the next one. If rows were 80 high in a window of 800, 5
    // channels would fill 400 and more would be asked for without any report from the list.
    const hasRoom = length * CHANNEL_ROW_HEIGHT < height;
    // Say the end was reported at 20 channels. If the page brings nothing new, the length is still
    // 20 and loading goes on; if it brings 25, the length is 45 and the list must report again.
    if (mayLoad && (hasRoom || lengthAtEnd.current === length)) void loadNextPage();
  });
  // A load in progress turns `mayLoad` off, and its success turns it on again, so this runs after
  // each load that leaves more pages. After an error it stays off.
  useEffect(() => {
    if (mayLoad) loadIfAtEnd();
  }, [loadIfAtEnd, mayLoad]);

  return useStableCallback(() => {
    // Noted even when loading is not allowed just now, so that the effect above can catch up on
    // the report later.
    lengthAtEnd.current = channels?.length ?? -1;
    loadIfAtEnd();
  });
}

interface RowsProps extends ViewProps {
  List: typeof EvenList;
  rowWindow: ReturnType<typeof useRowWindow>;
}

function PlacedRows({ List, rowWindow, ...props }: RowsProps) {
  const { loadingChannels, loadingNextPage } = props;
  const own = props.additionalFlatListProps ?? {};
  const styles = useStyles();
  const slots = useComponentsContext();
  const keptPlace = useKeptPlace(props.channels?.length ?? 0, rowWindow, props.setFlatListRef);
  useKeptFocusOnce();
  const onEndReached = useEndReached(props);
  // Defaults replace only undefined. An app that passes null for `onRefresh` gets no refresh
  // control at all.
  const { onRefresh = props.refreshList, progressViewOffset, refreshing = props.refreshing } = own;

  // The app's props are spread after the list's and take their place. `onScroll` comes later still
  // and calls both handlers, or an app's handler would cut off the one that keeps the place.
  return (
    <List
      {...rowWindow}
      {...keptPlace}
      CellRendererComponent={MovingCell}
      contentContainerStyle={[!!props.channels?.length && stackedRows, styles.flatListContent]}
      data={props.channels}
      keyExtractor={keyOf}
      ListEmptyComponent={
        loadingChannels ? (
          <slots.ChannelListLoadingIndicator />
        ) : (
          slots.EmptyStateIndicator && <slots.EmptyStateIndicator listType="channel" />
        )
      }
      ListFooterComponent={loadingNextPage ? slots.ChannelListFooterLoadingIndicator : null}
      ListHeaderComponent={slots.ListHeaderComponent}
      onEndReached={onEndReached}
      onEndReachedThreshold={props.loadMoreThreshold}
      refreshControl={
        onRefresh ? (
          <PullToRefresh
            onRefresh={onRefresh}
            progressViewOffset={progressViewOffset}
            refreshing={refreshing ?? false}
          />
        ) : undefined
      }
      refreshing={props.refreshing}
      renderItem={renderItem}
      style={styles.flatList}
      testID="channel-list-view"
      {...withInputs({}, own)}
      onScroll={(event) => {
        keptPlace.onScroll(event);
        own.onScroll?.(event);
      }}
    />
  );
}

/** A zoomed page, or a prop that the app adds, can change the kind of list. The new one opens where the other was left. */
function Rows(props: ViewProps) {
  const own = props.additionalFlatListProps ?? {};
  const rowWindow = useRowWindow(own);
  const hasOwnProps = Object.keys(own).length > 0;
  // `EvenList` needs a fixed row layout and, in a browser, knows only the props set in
  // `PlacedRows`. Any prop from the app therefore calls for the full `FlatList`.
  const List = rowWindow.getItemLayout && !hasOwnProps ? EvenList : FlatList;
  // The key remounts everything below when the kind of list changes, but `rowWindow` is held above
  // it and survives. On native both names mean the same component, so the key stays "true" and
  // nothing remounts.
  return <PlacedRows key={`${List === FlatList}`} {...props} List={List} rowWindow={rowWindow} />;
}

export function ChannelListView(given: ChannelListViewProps) {
  const styles = useStyles();
  const { LoadingErrorIndicator } = useComponentsContext();
  const props = withInputs(useChannelsContext(), given);
  const { channelListInitialized, channels, error, loadingChannels, loadNextPage, refreshing } = props;

  // Channels that have already loaded stay on screen after a later failure, which then shows only
  // in the indicator on top. During a retry the error may still be set, so the loading flags keep
  // this view away and let the rows show their loading state.
  if (error && !refreshing && !loadingChannels && !(channels && channelListInitialized)) {
    return (
      <LoadingErrorIndicator
        error={error}
        listType="channel"
        loadNextPage={loadNextPage}
        retry={props.reloadList}
      />
    );
  }
  // Another paginator gets fresh rows, so no end marker or scroll place carries over from the
  // previous one.
  return (
    <>
      <Rows key={props.paginator.id} {...props} />
      {!loadingChannels && (
        <View style={styles.overTopEdge}>
          <StatusIndicator error={error} refreshList={props.refreshList} />
        </View>
      )}
    </>
  );
}

ChannelListView.displayName = 'ChannelListView{channelListView}';

/**
 * The theme's values are spread last and win. `overTopEdge` lies outside the layout, so an
 * indicator that comes or goes moves no row, and `box-none` lets touches beside it reach the list.
 */
const useStyles = createStyles(({ channelListView: { flatList, flatListContent }, semantics }) => ({
  flatList: { backgroundColor: semantics.backgroundCoreApp, flex: 1, ...flatList },
  flatListContent: {
    backgroundColor: semantics.backgroundCoreApp,
    flexGrow: 1,
    // `stackedRows` are no column, and only a column has gaps.
    ...((flatListContent.gap || flatListContent.rowGap) && { display: 'flex' }),
    ...flatListContent,
  },
  overTopEdge: { left: 0, pointerEvents: 'box-none', position: 'absolute', right: 0, top: 0 },
}));
