import { useContext } from 'react';
import type { ChatThread } from '../../../clients/chat';
import { createScopedContext } from './scopedContext';

export interface ThreadContextValue {
  allowThreadMessagesInChannel: boolean;
  /** Absent outside a thread's screen. */
  thread?: ChatThread;
}

export const ThreadContext = createScopedContext<ThreadContextValue>('ThreadContext', {
  allowThreadMessagesInChannel: false,
});
export const ThreadProvider = ThreadContext.Provider;
export const useThreadContext = () => useContext(ThreadContext);
