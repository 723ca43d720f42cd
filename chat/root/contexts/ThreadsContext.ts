import type { FlatListProps } from 'react-native';
import type { ChatThread } from '../../../clients/chat';
import { createScopedContext, useRequiredContext, withDocumentation } from './scopedContext';

export interface ThreadsContextValue {
  /** Laid over the settings of the kit's list. */
  additionalFlatListProps?: Partial<FlatListProps<ChatThread>>;
  /** The first page is loading. */
  isLoading: boolean;
  isLoadingNext: boolean;
  loadMore: () => Promise<void>;
  onThreadSelect?: (thread: ChatThread) => void;
  threads: ChatThread[];
}

const MISSING = withDocumentation(
  'The useThreadsContext hook was called outside of the ThreadsContext provider. Make sure you have configured the ThreadList component correctly',
);

export const ThreadsContext = createScopedContext<ThreadsContextValue>('ThreadsContext');
export const ThreadsProvider = ThreadsContext.Provider;
export const useThreadsContext = () => useRequiredContext(ThreadsContext, MISSING);
