import { useEffect, useMemo, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { type ChatThreadManager, generateRandomId } from '../../../clients/chat';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { useChatContext } from '../../root/contexts/ChatContext';
import { type ThreadsContextValue, ThreadsProvider } from '../../root/contexts/ThreadsContext';
import { withInputs } from '../../root/contexts/withInputs';
import { NotificationTargetProvider } from '../../root/notifications/NotificationTargetContext';
import { useStateStore } from '../../root/useStateStore';
import { useSteadyRecord } from '../screen/contextBuilders';
import { NOT_LOADED } from './defaultPieces';

export interface ThreadListProps extends Partial<ThreadsContextValue> {
  /** With false the list keeps its rows, and loads nothing by itself. */
  isFocused?: boolean;
  /** Names the place where the list's notifications show. */
  notificationHostId?: string;
}

const PAUSE_AFTER_FAILURE_MS = 1000;

const selectAll = <State,>(state: State) => state;

/** The spinner's going makes a list report its end anew, which would ask for a failing page without end. */
function createLoadMore({ paginator }: ChatThreadManager) {
  let pausedUntil = 0;
  return async () => {
    if (Date.now() < pausedUntil) return;
    // A failure stands in the paginator's `lastQueryError`.
    await paginator.toTail().catch(() => {
      pausedUntil = Date.now() + PAUSE_AFTER_FAILURE_MS;
    });
  };
}

/** The threads that the user began or answered in, from all chats, the most recently answered first. */
export function ThreadList(props: ThreadListProps) {
  const { isFocused = true } = props;
  const { NotificationList, ThreadListComponent } = useComponentsContext();
  const manager = useChatContext().client.threads;
  const [ownHostId] = useState(() => `thread-list:${generateRandomId()}`);
  const { isLoading, items, lastQueryError } = useStateStore(manager.paginator.state, selectAll);
  const loadMore = useMemo(() => createLoadMore(manager), [manager]);

  useEffect(() => {
    if (!isFocused) return;
    manager.activate();
    return () => manager.deactivate();
  }, [isFocused, manager]);

  const threads = items ?? NOT_LOADED;
  // The first load begins after the first drawing, in which the list must not claim to be empty.
  const isAboutToLoad = isFocused && !items && !lastQueryError;
  const computed = {
    isLoading: threads.length === 0 && (isLoading || isAboutToLoad),
    isLoadingNext: threads.length > 0 && isLoading,
    loadMore,
    threads,
  };
  const context = useSteadyRecord(withInputs(computed, props));

  return (
    <NotificationTargetProvider hostId={props.notificationHostId ?? ownHostId} panel="thread-list">
      <ThreadsProvider value={context}>
        <View style={styles.container}>
          <ThreadListComponent />
          <NotificationList />
        </View>
      </ThreadsProvider>
    </NotificationTargetProvider>
  );
}

const styles = StyleSheet.create({ container: { flex: 1 } });
