/*
 * Holds the default parts of the thread list and decides which of them shows. `ThreadList` puts
 * the rows and the loading flags into a context, and `DefaultThreadListComponent` picks skeletons,
 * an error or the list from them. The indicators are taken from the registry, so a replaced one is
 * used here too.
 */
import { FlatList, type ListRenderItem, StyleSheet, View } from 'react-native';
import type { ChatThread } from '../../../clients/chat';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { useChatContext } from '../../root/contexts/ChatContext';
import { useThreadsContext } from '../../root/contexts/ThreadsContext';
import { given } from '../../root/contexts/withInputs';
import { useStateStore } from '../../root/useStateStore';
import { EmptyStateIndicator } from '../../ui/indicators/EmptyStateIndicator';
import { LoadingIndicator } from '../../ui/indicators/LoadingIndicator';
import { ThreadListItem } from './ThreadListItem';
import { ThreadListItemSkeleton } from './ThreadListItemSkeleton';

/**
 * A fixed number of rows that never change places, so the index serves as key. Rows that do not
 * fit are cut off by `overflow` in `styles.skeletons`.
 */
const SKELETON_ROWS = Array.from({ length: 10 }, (_, index) => index);

const keyOfRow = ({ id }: ChatThread) => id;
/**
 * Defined outside the component, as is `keyOfRow`, so FlatList gets the same function at each
 * drawing.
 */
const renderRow: ListRenderItem<ChatThread> = ({ item }) => <ThreadListItem thread={item} />;

export const DefaultThreadListEmptyPlaceholder = () => <EmptyStateIndicator listType="threads" />;

export const DefaultThreadListLoadingNextIndicator = () => <LoadingIndicator listType="threads" />;

export const DefaultThreadListLoadingIndicator = () => (
  <View style={styles.skeletons}>
    {SKELETON_ROWS.map((row) => (
      <ThreadListItemSkeleton key={row} />
    ))}
  </View>
);

/** Told apart by its identity from an empty list that a caller hands in. */
export const NOT_LOADED: ChatThread[] = [];

const selectError = ({ lastQueryError }: { lastQueryError?: Error }) => ({ error: lastQueryError });

export function DefaultThreadListComponent() {
  const { additionalFlatListProps, isLoading, isLoadingNext, loadMore, threads } = useThreadsContext();
  const manager = useChatContext().client.threads;
  const { error } = useStateStore(manager.paginator.state, selectError);
  const {
    LoadingErrorIndicator,
    ThreadListEmptyPlaceholder,
    ThreadListLoadingIndicator,
    ThreadListLoadingMoreIndicator,
    ThreadListUnreadBanner,
  } = useComponentsContext();
  // Comes before the error, so a retry shows skeletons while it runs, even if the old error still
  // stands.
  if (isLoading) return <ThreadListLoadingIndicator />;
  // An empty list would say that there are no threads.
  if (error && threads === NOT_LOADED) {
    // The rejection is dropped because the error is shown from the paginator's state. Uncaught, it
    // would be reported as an unhandled rejection.
    const retry = () => manager.reload().catch(() => {});
    return <LoadingErrorIndicator error={error} listType="thread" retry={retry} />;
  }

  // The caller's FlatList properties are spread last and so replace the defaults, `onEndReached`
  // and `data` among them.
  return (
    <>
      <ThreadListUnreadBanner />
      <FlatList
        contentContainerStyle={styles.content}
        data={threads}
        keyExtractor={keyOfRow}
        ListEmptyComponent={ThreadListEmptyPlaceholder}
        ListFooterComponent={isLoadingNext ? ThreadListLoadingMoreIndicator : undefined}
        onEndReached={loadMore}
        renderItem={renderRow}
        testID="thread-flatlist"
        {...given(additionalFlatListProps)}
      />
    </>
  );
}

/**
 * `flexGrow` lets the content fill the list's height, which gives the placeholder of an empty list
 * the whole space.
 */
const styles = StyleSheet.create({
  content: { flexGrow: 1 },
  skeletons: { flex: 1, overflow: 'hidden' },
});
