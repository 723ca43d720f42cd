import { useCallback, useEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import type { SearchSource, SearchSourceState } from '../../../clients/chat';
import { failureOptions } from '../../root/notifications/getNotificationErrorOptions';
import { useNotificationApi } from '../../root/notifications/useNotificationApi';
import { useStateStore } from '../../root/useStateStore';
import { Spinner } from '../../ui/indicators/Spinner';
import { centred } from '../../ui/shapes';
import { ROW_HEIGHT } from '../look';
import { useChannelDetailsContext } from '../state/ChannelDetailsContext';

/** The notification that tells of a failed query. */
export interface Failure {
  emitter: string;
  message: string;
  type: string;
}

/** Dragging hides the keyboard, and a tap reaches its row while that is up. */
export const BESIDE_KEYBOARD = {
  keyboardDismissMode: 'interactive',
  keyboardShouldPersistTaps: 'handled',
} as const;

const selectView = <Item,>({
  hasNext,
  isLoading,
  items,
  lastQueryError,
  searchQuery,
}: SearchSourceState<Item>) => ({
  error: lastQueryError,
  hasNext,
  items,
  loading: isLoading,
  searchQuery,
});

function useFailureNotice(error: Error | undefined, { emitter, message, type }: Failure) {
  const { channel } = useChannelDetailsContext();
  const { addNotification } = useNotificationApi();
  useEffect(() => {
    if (!error) return;
    addNotification({
      message,
      options: failureOptions(type, error),
      origin: { context: { channel }, emitter },
    });
  }, [addNotification, channel, emitter, error, message, type]);
}

/** Follows a search source for a list: its state, what the list needs for paging, and the handler of a search box. */
export function useSearchList<Item>(source: SearchSource<Item>, failure: Failure) {
  const view = useStateStore(source.state, selectView<Item>);
  useFailureNotice(view.error, failure);
  useEffect(() => source.registerSubscriptions?.(), [source]);

  const onEndReached = useCallback(() => {
    const { hasNext, items } = source.state.getLatestValue();
    if (hasNext && items) void source.search();
  }, [source]);
  const onChangeText = useCallback(
    (searchQuery: string) => {
      source.state.partialNext({ searchQuery });
      void source.search(searchQuery);
    },
    [source],
  );

  // The footer keeps its room: a list asks again whenever its length changes, and would never stop after a failure.
  const hasFooter = Boolean(view.items?.length) && (view.hasNext || view.loading);
  const footer = <View style={styles.footer}>{view.loading && <Spinner height={20} width={20} />}</View>;
  const paging = { ListFooterComponent: hasFooter ? footer : null, onEndReached, onEndReachedThreshold: 0.2 };
  return { ...view, onChangeText, paging };
}

/** Searches at the first draw, and not again for another source. */
export function useFirstSearch<Item>(source: SearchSource<Item>, query?: string) {
  const hasSearched = useRef(false);
  useEffect(() => {
    if (!hasSearched.current) void source.search(query);
    hasSearched.current = true;
  }, [query, source]);
}

/** True from the first draw on in which `condition` held. */
export function useOnceTrue(condition: boolean) {
  const [hasHeld, setHasHeld] = useState(condition);
  if (condition && !hasHeld) setHasHeld(true);
  return hasHeld || condition;
}

const styles = StyleSheet.create({ footer: { ...centred, height: ROW_HEIGHT } });
