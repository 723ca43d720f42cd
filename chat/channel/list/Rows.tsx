import { useMemo } from 'react';
import type { ListRenderItem } from 'react-native';
import type { ConversationListProps } from '../../../platform';
import { useAnimationsContext } from '../../root/animations/AnimationsContext';
import { withInputs } from '../../root/contexts/withInputs';
import { useHasActiveId } from '../../root/overlay/overlayStore';
import { MessageWrapper } from './MessageWrapper';
import { NewerEnd, olderEndOf, SCROLLER_SETTINGS, useScrollerStyles } from './rowParts';
import { getMessageListItemCacheKey, type MessageListItemWithNeighbours as Row } from './rowRecords';
import type { MessageListSettings } from './types';
import { FOLLOW_WITHIN } from './useCatchUpAfterOverlay';
import { useFloatingComposerHeight } from './useFloatingComposerHeight';

/** From how near the newest end the list follows a new row. */
const FOLLOW_WITHIN_WHILE_STREAMING = 300;

const keyOfRow = ({ message }: Row, index: number) => getMessageListItemCacheKey(message, index);
const renderRow: ListRenderItem<Row> = ({ item }) => <MessageWrapper {...item} />;

interface RowsProps extends Partial<ConversationListProps<Row>> {
  data: Row[];
  FlatList: NonNullable<MessageListSettings['FlatList']>;
  followsNewRows: boolean;
  loadingMore: boolean;
  loadingMoreRecent: boolean;
  settings: MessageListSettings;
}

/** The scrolling list itself, with what stands at its two ends. */
export function Rows({
  data,
  FlatList,
  followsNewRows,
  loadingMore,
  loadingMoreRecent,
  settings,
  ...handlers
}: RowsProps) {
  const { animateLayout = true, HeaderComponent, inverted = true, isLiveStreaming = false } = settings;
  const FooterComponent = settings.FooterComponent ?? olderEndOf(settings);
  const { contentContainerStyle, style, ...given } = settings.additionalFlatListProps ?? {};
  const { accessibilityActions, onAccessibilityAction, onContentSizeChange, onLayout } = handlers;
  const styles = useScrollerStyles();
  const { layout } = useAnimationsContext().transitions.messageList;
  const isMessageLifted = useHasActiveId();
  const paddingTop = useFloatingComposerHeight(settings) ?? 0;

  const followWithin = isLiveStreaming ? FOLLOW_WITHIN_WHILE_STREAMING : FOLLOW_WITHIN;
  const autoscrollToTopThreshold = followsNewRows && !isMessageLifted ? followWithin : undefined;
  // The newest row is no fixed point: its lower part changes when a message joins its run.
  const minIndexForVisible = Math.min(1, data.length);
  const positionKeeping = useMemo(
    () => ({ autoscrollToTopThreshold, minIndexForVisible }),
    [autoscrollToTopThreshold, minIndexForVisible],
  );

  return (
    <FlatList
      {...SCROLLER_SETTINGS}
      contentContainerStyle={[{ paddingTop }, styles.content, contentContainerStyle]}
      data={data}
      inverted={inverted}
      keyExtractor={keyOfRow}
      ListFooterComponent={<FooterComponent loadingMore={loadingMore} />}
      ListHeaderComponent={
        HeaderComponent ?? (
          <NewerEnd isLoading={loadingMoreRecent} showsTyping={!settings.disableTypingIndicator} />
        )
      }
      layout={animateLayout ? layout : undefined}
      maintainVisibleContentPosition={positionKeeping}
      maxToRenderPerBatch={30}
      renderItem={renderRow}
      scrollEventThrottle={isLiveStreaming ? 16 : undefined}
      strictMode={isLiveStreaming}
      style={[styles.list, style]}
      testID="message-flat-list"
      {...withInputs(handlers, given)}
      // These call the caller's own.
      {...{ accessibilityActions, onAccessibilityAction, onContentSizeChange, onLayout }}
    />
  );
}
