import { useContext } from 'react';
import type { ChatChannel, Message } from '../../../clients/chat';
import { createScopedContext } from './scopedContext';

export interface ThreadListItemContextValue {
  channel: ChatChannel;
  dateString?: string;
  deletedAtDateString?: string;
  lastReply?: Message;
  ownUnreadMessageCount: number;
  parentMessage?: Message;
}

export const ThreadListItemContext = createScopedContext<ThreadListItemContextValue>('ThreadListItemContext');
export const ThreadListItemProvider = ThreadListItemContext.Provider;

/** Never fails: outside a row of the thread list every field is absent. */
export const useThreadListItemContext = () => useContext(ThreadListItemContext);
