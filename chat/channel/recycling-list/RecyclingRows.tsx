import { useCallback, useEffect, useMemo, useState } from 'react';
import { StyleSheet, View, type ViewToken } from 'react-native';
import type { Message } from '../../../clients/chat';
import type { RecyclingListHandle, recyclingList } from '../../../platform';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { useChannelContext } from '../../root/contexts/ChannelContext';
import { withInputs } from '../../root/contexts/withInputs';
import { useHasActiveId } from '../../root/overlay/overlayStore';
import { useStableCallback } from '../../root/useStableCallback';
import { DaySeparator } from '../list/DaySeparator';
import { MessageWrapper } from '../list/MessageWrapper';
import { NewerEnd, olderEndOf, SCROLLER_SETTINGS, useScrollerStyles } from '../list/rowParts';
import { getMessageListItemCacheKey } from '../list/rowRecords';
import type { MessageListSettings } from '../list/types';
import type { ListState } from '../list/useListState';
import type { ScrollEvent } from '../list/usePaging';
import { FlashListFooterTypingAdapter } from './FlashListFooterTypingAdapter';
import { getItemTypeInternal } from './itemTypes';
import type { MessageFlashListProps, RecyclingListRef } from './types';
import { useStayAtEnd } from './useStayAtEnd';

const DRAW_DISTANCE = 800;
/** In screens. */
const FOLLOW_WITHIN = 1;

interface RecyclingRowsProps extends MessageFlashListProps {
  /** How much of the list a floating composer covers. */
  covered: number;
  /** A message was asked for, and is highlighted. */
  isFocused: boolean;
  /** Whether the list is on its way to a message. */
  isJumping: () => boolean;
  List: NonNullable<typeof recyclingList.List>;
  list: RecyclingListRef;
  scrollEnabled: boolean;
  settings: MessageListSettings;
  state: ListState;
}

function useVisibleRowsHandler({ list, state }: RecyclingRowsProps, isPassing: () => boolean) {
  const { messages, noteVisibleRows } = state;
  // The list compares indices only, and after a jump or a pruning the same ones are other messages.
  useEffect(() => {
    if (messages.length === 0) return;
    // It learns of its new rows only after this effect, and until then fails on one that has gone.
    const timer = setTimeout(() => list.current?.recomputeViewableItems());
    return () => clearTimeout(timer);
  }, [list, messages]);

  return useStableCallback(({ viewableItems }: { viewableItems: ViewToken<Message | undefined>[] }) => {
    // Rows that only pass are not seen. The list is asked again once it has arrived.
    if (isPassing()) return;
    const { current } = list;
    const doAllRowsFit = current
      ? current.getChildContainerDimensions().height <= current.getWindowSize().height
      : false;
    // It reports late, so a row may have gone since.
    noteVisibleRows(
      viewableItems.flatMap(({ index, item }) => (item ? { index, message: item } : [])),
      doAllRowsFit,
    );
  });
}

/** The list starts at its last row, which leaves out what stands below that. */
function useStartAtEnd({ hasPendingInitialTargetLoad, state }: RecyclingRowsProps, goToEnd: () => void) {
  const context = useChannelContext();
  const isAimed = hasPendingInitialTargetLoad ?? context.hasPendingInitialTargetLoad;
  const start = useStableCallback(() => {
    if (state.followsNewRows && !isAimed?.()) goToEnd();
  });
  useEffect(start, [start]);
}

/** The list doesn't hold its rows when what stands above them shrinks, so the spinner keeps the room it once took. */
function OlderEnd({ loadingMore, settings }: { loadingMore: boolean; settings: MessageListSettings }) {
  const [minHeight, setMinHeight] = useState(0);
  const Content = olderEndOf(settings);
  return (
    <View
      onLayout={({ nativeEvent }) => loadingMore && setMinHeight(nativeEvent.layout.height)}
      style={{ minHeight }}
    >
      <Content loadingMore={loadingMore} />
    </View>
  );
}

/** The scrolling list itself, with what stands at its two ends. */
export function RecyclingRows(props: RecyclingRowsProps) {
  const { covered, FooterComponent, HeaderComponent, List, list, scrollEnabled, settings, state } = props;
  const { contentContainerStyle, style, ...given } = props.additionalFlashListProps ?? {};
  const { followsNewRows, messages, paging } = state;
  const styles = useScrollerStyles();
  const { TypingIndicator } = useComponentsContext();
  const showsTyping = !settings.disableTypingIndicator && Boolean(TypingIndicator);
  const isMessageLifted = useHasActiveId();
  const { isJumping } = props;
  const { goToEnd, isFollowing, noteContentHeight, noteScroll } = useStayAtEnd(
    list,
    followsNewRows,
    isJumping,
  );
  const onViewableItemsChanged = useVisibleRowsHandler(props, () => isJumping() || isFollowing());
  useStartAtEnd(props, goToEnd);
  const onScroll = useStableCallback((event: ScrollEvent) => {
    noteScroll(event);
    state.handlers.onScroll(event);
  });

  // A row that is measured late would take the reader from the message that they came for.
  const followWithin = props.isFocused ? 0 : FOLLOW_WITHIN;
  const autoscrollToBottomThreshold = followsNewRows && !isMessageLifted ? followWithin : undefined;
  const positionKeeping = useMemo(
    () => ({ animateAutoScrollToBottom: true, autoscrollToBottomThreshold, startRenderingFromBottom: true }),
    [autoscrollToBottomThreshold],
  );
  // The list holds a row's top edge, so the date that an older page may take away stands in the row above.
  const renderRow = useCallback(
    ({ index, item }: { index: number; item: Message }) => (
      <>
        <MessageWrapper
          isDatedByList
          message={item}
          nextMessage={messages[index + 1]}
          previousMessage={messages[index - 1]}
        />
        <DaySeparator message={messages[index + 1]} previousMessage={item} />
      </>
    ),
    [messages],
  );
  const ref = useStableCallback((handle: RecyclingListHandle<Message> | null) => {
    list.current = handle;
    props.setFlatListRef?.(handle);
  });

  return (
    <List
      {...SCROLLER_SETTINGS}
      contentContainerStyle={[styles.content, { paddingBottom: covered }, contentContainerStyle]}
      data={messages}
      drawDistance={DRAW_DISTANCE}
      getItemType={getItemTypeInternal}
      keyExtractor={getMessageListItemCacheKey}
      ListFooterComponent={
        FooterComponent ?? (
          <FlashListFooterTypingAdapter enabled={showsTyping}>
            <NewerEnd isLoading={paging.loadingMoreRecent} showsTyping={showsTyping} />
          </FlashListFooterTypingAdapter>
        )
      }
      ListHeaderComponent={
        <>
          {HeaderComponent ? (
            <HeaderComponent loadingMore={paging.loadingMore} />
          ) : (
            <OlderEnd loadingMore={paging.loadingMore} settings={settings} />
          )}
          <DaySeparator message={messages[0]} />
        </>
      }
      maintainVisibleContentPosition={positionKeeping}
      onViewableItemsChanged={onViewableItemsChanged}
      ref={ref}
      renderItem={renderRow}
      scrollEnabled={scrollEnabled}
      // Without an interval a browser tells only of a scroll's beginning and end.
      scrollEventThrottle={16}
      // The list spreads its style, so that must be one record.
      style={StyleSheet.flatten([styles.list, style])}
      testID="message-flash-list"
      {...withInputs({ ...state.handlers, onContentSizeChange: noteContentHeight, onScroll }, given)}
      // These call the caller's own.
      {...state.accessibility}
    />
  );
}
