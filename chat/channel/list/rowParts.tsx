import { memo } from 'react';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { createStyles } from '../../theme/createStyles';
import { InlineLoadingMoreIndicator, InlineLoadingMoreRecentIndicator } from '../rows/loadingIndicators';
import { ThreadFooterComponent } from '../thread/ThreadFooterComponent';
import type { MessageListSettings } from './types';

/** Settings of the scrolling list that both forms of the message list make. */
export const SCROLLER_SETTINGS = {
  keyboardShouldPersistTaps: 'handled',
  showsVerticalScrollIndicator: false,
  viewabilityConfig: { viewAreaCoveragePercentThreshold: 1 },
} as const;

export const olderEndOf = ({ thread }: MessageListSettings) =>
  thread ? ThreadFooterComponent : InlineLoadingMoreIndicator;

export const NewerEnd = memo(function NewerEnd({
  isLoading,
  showsTyping,
}: {
  isLoading: boolean;
  showsTyping: boolean;
}) {
  const { TypingIndicator, TypingIndicatorContainer } = useComponentsContext();
  return (
    <>
      <InlineLoadingMoreRecentIndicator loadingMoreRecent={isLoading} />
      {showsTyping && TypingIndicator && (
        <TypingIndicatorContainer>
          <TypingIndicator />
        </TypingIndicatorContainer>
      )}
    </>
  );
});

export const useScrollerStyles = createStyles(({ messageList }) => ({
  content: { paddingBottom: 4, ...messageList.contentContainer },
  list: { flex: 1, width: '100%', ...messageList.listContainer },
}));
